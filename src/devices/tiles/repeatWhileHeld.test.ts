import { expect, it, vi } from 'vitest';
import { repeatWhileHeld } from './repeatWhileHeld';

it('steps from 450 ms on, every 220 ms, until the finger is lifted', () => {
  vi.useFakeTimers();
  const steps: number[] = [];
  const lift = repeatWhileHeld((heldFor) => steps.push(heldFor));
  vi.advanceTimersByTime(449);
  expect(steps).toEqual([]);
  vi.advanceTimersByTime(551);
  lift();
  vi.advanceTimersByTime(1000);
  expect(steps).toEqual([450, 670, 890]);
  vi.useRealTimers();
});
