import { expect, it, vi } from 'vitest';
import { sessionStore } from '../../core/session/sessionStore';
import { change } from '../../platform/__mocks__/appState';
import {
  interactionForeground,
  interactionOwnerOf,
  subscribeInteractionForeground,
} from './interactionOwner';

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
  const owner = interactionOwnerOf(screen);
  expect(interactionOwnerOf(screen)).toBe(owner);

  const heard = vi.fn();
  const stops = [owner.subscribe(heard), owner.subscribe(() => undefined)];
  expect(addListener).toHaveBeenCalledTimes(2);
  change('background');
  expect([heard.mock.calls.length, owner.getSnapshot()]).toEqual([1, false]);
  change('active');
  isFocused = false;
  listeners.forEach((listener) => listener());
  expect([heard.mock.calls.length, owner.getSnapshot()]).toEqual([3, false]);
  stops.forEach((stop) => stop());
  expect(listeners.size).toBe(0);
});

it('ends with the session: what was pending has nothing to say or ask in the next one', async () => {
  const screen = { isFocused: () => true, addListener: () => () => undefined };
  const owner = interactionOwnerOf(screen);
  const seen: boolean[] = [];
  const stop = owner.subscribe(() => seen.push(owner.getSnapshot()));
  expect(owner.getSnapshot()).toBe(true);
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
