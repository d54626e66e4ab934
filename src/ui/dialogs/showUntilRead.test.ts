import { expect, it, vi } from 'vitest';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { sessionStore } from '../../core/session/sessionStore';
import { dialogQueue } from './dialogQueue';
import { showUntilRead } from './showUntilRead';

vi.mock(import('../../platform/buildSettings'));
vi.mock(import('../../platform/dataStore'));
vi.mock(import('../../platform/secureStore'));

const shown = () => dialogQueue.getSnapshot().map(({ title }) => title);
const sleep = (sleeping: boolean) => panelRuntime.publish({ sleeping });

it('waits for who wakes the panel, also when it fell asleep over the dialog', () => {
  vi.useFakeTimers();
  const onRead = vi.fn();
  sleep(true);
  showUntilRead('Lost', 'It is gone', onRead);
  expect(shown()).toEqual([]);
  sleep(false);
  expect(shown()).toEqual(['Lost']);

  dialogQueue.dismiss(dialogQueue.getSnapshot()[0]!);
  sleep(true);
  vi.advanceTimersByTime(1000);
  expect(shown()).toEqual([]);
  sleep(false);
  expect(shown()).toEqual(['Lost']);

  expect(onRead).not.toHaveBeenCalled();
  const [dialog] = dialogQueue.getSnapshot();
  dialogQueue.press(dialog!, dialog!.buttons[0]!);
  expect(onRead).toHaveBeenCalledOnce();
  sleep(true);
  vi.advanceTimersByTime(1000);
  sleep(false);
  expect(shown()).toEqual([]);
  vi.useRealTimers();
});

it.each([false, true])('is not for whoever signs in next (asleep: %s)', async (isAsleep) => {
  sleep(isAsleep);
  showUntilRead('Lost');
  await sessionStore.signOut();
  sleep(false);
  expect(shown()).toEqual([]);
});
