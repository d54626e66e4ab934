import { expect, it, vi } from 'vitest';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { dialogQueue } from './dialogQueue';
import { showUntilRead } from './showUntilRead';

vi.mock(import('../../platform/buildSettings'));

const shown = () => dialogQueue.getSnapshot().map(({ title }) => title);
const sleep = (sleeping: boolean) => panelRuntime.publish({ sleeping });

it('waits for who wakes the panel, also when it fell asleep over the dialog', () => {
  vi.useFakeTimers();
  sleep(true);
  showUntilRead('Lost');
  expect(shown()).toEqual([]);
  sleep(false);
  expect(shown()).toEqual(['Lost']);

  dialogQueue.dismiss(dialogQueue.getSnapshot()[0]!);
  sleep(true);
  vi.advanceTimersByTime(1000);
  expect(shown()).toEqual([]);
  sleep(false);
  expect(shown()).toEqual(['Lost']);

  const [dialog] = dialogQueue.getSnapshot();
  dialogQueue.press(dialog!, dialog!.buttons[0]!);
  sleep(true);
  vi.advanceTimersByTime(1000);
  sleep(false);
  expect(shown()).toEqual([]);
  vi.useRealTimers();
});
