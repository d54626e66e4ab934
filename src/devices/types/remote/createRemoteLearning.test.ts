import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import { createFakeHome } from '../../fakeHome';
import { createFakeLine } from '../../fakeLine';
import { createRemoteLearning } from './createRemoteLearning';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A remote whose key 3 has a code already. */
function setUp(slot: number) {
  const state: PlainRecord = { pairing: 0, channel: 1, ch2: 0, ch3: 1, temp: 21 };
  const home = createFakeHome({ ui_type: 11, states: [state], version: 1 });
  const learning = createRemoteLearning(createFakeLine(home.live, home.listed.pk).line);
  learning.start();
  learning.expect(slot);
  let version = 1;
  return {
    learning,
    phase: () => learning.getSnapshot()?.phase,
    tell: (change: PlainRecord = {}) =>
      home.report({ index: 0, data: Object.assign(state, change), version: (version += 1) }),
  };
}

const echo = (channel: number) => ({ pairing: 1, channel });

it.each([2, 3])('listens until the code of key %d has come', (slot) => {
  const { phase, tell } = setUp(slot);
  tell({ temp: 22 });
  expect(phase()).toBeUndefined();
  tell(echo(slot));
  // The room got warmer, which says nothing about the code.
  tell({ temp: 23 });
  expect(phase()).toBe('listening');
  tell({ [`ch${slot}`]: 1 });
  expect(phase()).toBe('learned');
});

it('learns the same key again, however the room changes meanwhile', () => {
  const { learning, phase, tell } = setUp(3);
  tell(echo(3));
  tell();
  expect(phase()).toBe('learned');
  learning.expect(3);
  tell({ temp: 22 });
  expect(phase()).toBeUndefined();
  tell();
  expect(phase()).toBe('listening');
  tell();
  expect(phase()).toBe('learned');
});

it.each([2, 3])('says of key %d when no code came', async (slot) => {
  const { phase, tell } = setUp(slot);
  tell(echo(slot));
  await vi.advanceTimersByTimeAsync(30_000);
  expect(phase()).toBe('unheard');
  // It came while the phone slept.
  tell({ [`ch${slot}`]: 1 });
  expect(phase()).toBe('learned');
});

it('ends when another key is pressed, here or elsewhere', () => {
  const { learning, phase, tell } = setUp(2);
  tell(echo(2));
  tell({ pairing: 0, channel: 3 });
  expect(phase()).toBeUndefined();
  learning.expect(3);
  tell(echo(3));
  expect(learning.getSnapshot()).toEqual({ slot: 3, phase: 'listening' });
});
