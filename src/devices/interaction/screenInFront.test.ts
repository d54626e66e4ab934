import { expect, it, vi } from 'vitest';
import { sessionStore } from '../../core/session/sessionStore';
import { change } from '../../platform/__mocks__/appState';
import {
  interactionForeground,
  screenInFront,
  subscribeInteractionForeground,
} from './screenInFront';

vi.mock('../../platform/appState');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/secureStore');

it('belongs to the screen that is in front of an open app', () => {
  const listeners = new Set<() => void>();
  let isFocused = true;
  const addListener = vi.fn((_: string, listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  });
  const screen = { isFocused: () => isFocused, addListener };
  const inFront = screenInFront(screen);
  expect(screenInFront(screen)).toBe(inFront);

  const heard = vi.fn();
  const stops = [inFront.subscribe(heard), inFront.subscribe(() => undefined)];
  expect(addListener).toHaveBeenCalledTimes(2);
  change('background');
  expect([heard.mock.calls.length, inFront.getSnapshot()]).toEqual([1, false]);
  change('active');
  isFocused = false;
  listeners.forEach((listener) => listener());
  expect([heard.mock.calls.length, inFront.getSnapshot()]).toEqual([3, false]);
  stops.forEach((stop) => stop());
  expect(listeners.size).toBe(0);
});

it('ends with the session: what was pending has nothing to say or ask in the next one', async () => {
  const screen = { isFocused: () => true, addListener: () => () => undefined };
  const inFront = screenInFront(screen);
  const seen: boolean[] = [];
  const stop = inFront.subscribe(() => seen.push(inFront.getSnapshot()));
  expect(inFront.getSnapshot()).toBe(true);
  await sessionStore.signOut();
  await sessionStore.signIn('next', sessionStore.getSnapshot().generation);
  expect([...new Set(seen)]).toEqual([false]);
  stop();
});

it('reads the state of the app again when somebody begins to follow it', () => {
  change('background');
  expect(interactionForeground()).toBe(true);
  const heard = vi.fn();
  const stop = subscribeInteractionForeground(heard);
  expect(heard).toHaveBeenCalledTimes(1);
  expect(interactionForeground()).toBe(false);
  stop();
});
