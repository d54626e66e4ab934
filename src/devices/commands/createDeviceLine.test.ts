/*
 * Drives a device line against a fake home, connection and screen, and checks what its follower
 * hears and how its commands end. The setup follows the line at once and writes handler calls as
 * words into one list, so a test compares both what was told and in which order. Commands run on
 * fake timers, which lets the patience of a device pass without real waiting.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { UserWebSocketSendResult } from '../../core/socket/sending';
import { createFakeHome } from '../fakeHome';
import { createFakeLine } from '../fakeLine';
import type { CommandOptions } from './createDeviceLine';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp() {
  const home = createFakeHome({ states: [{ value: 0 }], version: 7 });
  const fake = createFakeLine(home.live, 12);
  const heard: string[] = [];
  const note = (word: string) => () => void heard.push(word);
  const follow = () =>
    fake.line.follow({
      // Following and plain loads call this too, with an empty set; leaving those out keeps the
      // list to what the device reported itself.
      onNews: (_, told) => told.size > 0 && heard.push('report'),
      onReplaced: note('replaced'),
      onRights: ({ canUse }) => void heard.push(canUse ? 'may use' : 'may not use'),
      onConnection: (isOpen) => void heard.push(isOpen ? 'connected' : 'cut'),
      onLeave: note('left'),
      onOpened: note('opened'),
      catchUp: (isNewCard) => void heard.push(isNewCard ? 'new card' : 'catch up'),
    });
  const stop = follow();
  // Empties the list as it reads it, so an expectation covers just what happened since the last
  // one.
  const told = () => heard.splice(0);
  const command = (options: Partial<CommandOptions> = {}) => {
    const { signal } = new AbortController();
    const message = { command: 'update_state', pk: 12, index: 0, data: { value: 1 } } as const;
    // The options come last: an explicit undefined for patience replaces the 1000.
    return fake.line.command(() => message, { signal, patience: 1000, ...options });
  };
  return { ...fake, home, told, stop, follow, command };
}

it('tells what matters to a device, once, and what was missed while nobody followed', () => {
  const { home, told, stop, follow, connect, screen, open, requireUpdate } = setUp();
  expect(told()).toEqual(['may use', 'new card']);
  home.report({ index: 0, data: { value: 1 }, version: 8 });
  home.load();
  expect(told()).toEqual(['report']);
  // Rights are not judged while the home is unconfirmed, so nobody hears of a loss that the load
  // may not bring.
  home.beginLoad();
  expect(told()).toEqual([]);
  home.load(3);
  expect(told()).toEqual(['may not use']);
  home.load(1);
  requireUpdate(true);
  requireUpdate(false);
  expect(told()).toEqual(['may use', 'may not use', 'may use']);
  open(true);
  // Going offline changes the key of the open dialog, which tells 'opened' again, but an offline
  // device is not asked to catch up.
  home.change({ is_online: false });
  home.change({ is_online: true });
  expect(told()).toEqual(['opened', 'catch up', 'opened', 'opened', 'catch up']);
  screen.show(false);
  connect(false);
  connect(true);
  expect(told()).toEqual(['left', 'cut', 'connected']);
  // The open dialog does the catching up here; the return of the screen must not ask a second
  // time.
  screen.show(true);
  expect(told()).toEqual(['opened', 'catch up']);
  open(false);
  stop();
  connect(false);
  home.change({ bridged_by: 7 });
  expect(told()).toEqual([]);
  // The line remembers identity and connection between followers, so both changes surface now,
  // while rights are told afresh to any follower.
  follow();
  expect(told()).toEqual(['replaced', 'may use', 'cut', 'new card']);
});

describe('a command', () => {
  it('without patience is done once it was sent', async () => {
    const { command } = setUp();
    await expect(command({ patience: undefined })).resolves.toBe('sent');
  });

  it.each<[UserWebSocketSendResult, string]>([
    [{ type: 'Unavailable', ok: false, reason: 'not-connected' }, 'not_connected'],
    [{ type: 'Cancelled', ok: false, cancelled: true, reason: 'aborted' }, 'cancelled'],
    [{ type: 'PolicyDenied', ok: false, reason: 'firmware-update-access-or-offline' }, 'no_access'],
  ])('that is answered with %j comes to nothing at once', async (result, answer) => {
    const { command, send } = setUp();
    send.mockResolvedValueOnce(result);
    await expect(command()).resolves.toBe(answer);
  });

  it('that waits for the rights is dropped when the person leaves, also if they come back', async () => {
    const { command, home, screen, sent } = setUp();
    home.beginLoad();
    const answer = command();
    screen.show(false);
    // Leaving began a new visit, and coming back does not restore the old one that the command
    // belongs to.
    screen.show(true);
    home.load();
    await expect(answer).resolves.toBe('cancelled');
    expect(sent()).toEqual([]);
  });

  it('gives the device its whole time after the rights were confirmed, and ends with its signal', async () => {
    const { command, home, sent } = setUp();
    const waiting = new AbortController();
    home.beginLoad();
    const answers = [command(), command({ signal: waiting.signal })];
    await vi.advanceTimersByTimeAsync(4900);
    waiting.abort();
    await expect(answers[1]).resolves.toBe('cancelled');
    // Patience starts here, not at the press: after 4900 ms of waiting the device still has its
    // full 1000.
    home.load();
    await vi.advanceTimersByTimeAsync(999);
    expect(sent()).toHaveLength(1);
    // The doubt takes the right away, yet the answer stays 'device_silent' because the command
    // ends before the home is doubted.
    home.live.whenDoubted(() => home.load(3));
    await vi.advanceTimersByTimeAsync(1);
    await expect(answers[0]).resolves.toBe('device_silent');
    expect(home.live.access(12).canUse).toBe(false);
  });
});
