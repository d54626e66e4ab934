import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createDeviceController } from '../commands/createDeviceController';
import { createFakeHome } from '../fakeHome';
import { createFakeLine } from '../fakeLine';
import { createKeeper, keepDetails, keepInDialog } from './keptControllers';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Cards that show the device, as often as a list makes one. */
function setUp() {
  const home = createFakeHome({ states: [{ value: 0 }], version: 7 });
  const { line, screen } = createFakeLine(home.live, home.listed.pk);
  const keeper = createKeeper(() => createDeviceController(line));
  return {
    home,
    screen,
    show() {
      const kept = keeper(home.listed, screen);
      return { controller: kept.controller, hide: kept.show() };
    },
  };
}

it('lets a command end while no card shows the device', async () => {
  const { home, show } = setUp();
  const first = show();
  void first.controller.sendChannelData(0, { value: 1 });
  await vi.advanceTimersByTimeAsync(50);
  first.hide();
  home.report({ index: 0, data: { value: 1 }, version: 8 });
  const second = show();
  expect(second.controller).toBe(first.controller);
  expect(second.controller.getSnapshot()).toMatchObject({ pending: {}, errors: {} });
});

it('still says that a device did not answer when its card comes back', async () => {
  const { show } = setUp();
  const first = show();
  void first.controller.sendChannelData(0, { value: 1 });
  first.hide();
  await vi.advanceTimersByTimeAsync(6000);
  expect(show().controller.getSnapshot().errors).toEqual({ 0: 'timed_out' });
});

it('keeps a dialog open when the screen is turned, and not when it is left', async () => {
  const { home, screen } = setUp();
  const details = keepDetails(home.listed, screen);
  let hide = details.show();
  details.controller.publish(true);
  hide();
  hide = keepDetails(home.listed, screen).show();
  await vi.advanceTimersByTimeAsync(1000);
  expect(details.controller.getSnapshot()).toBe(true);
  hide();
  await vi.advanceTimersByTimeAsync(1000);
  expect(details.controller.getSnapshot()).toBe(false);
});

it('keeps a half-made entry when the screen is turned, and not for the next opening', () => {
  const { home, screen } = setUp();
  const details = keepDetails(home.listed, screen).controller;
  const keeper = keepInDialog('');
  const entry = () => keeper(home.listed, screen).controller;
  details.publish(true);
  entry().publish('9');
  expect(entry().getSnapshot()).toBe('9');
  details.publish(false);
  details.publish(true);
  expect(entry().getSnapshot()).toBe('');
});
