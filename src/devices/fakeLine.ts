import { vi } from 'vitest';
import type { LiveHome } from '../core/family/liveHome';
import type { OutgoingMessage, ResourceId } from '../core/model/types';
import { createStore } from '../core/shapes/store';
import type { UserWebsocket } from '../core/socket/userWebsocket';
import { createDeviceLine } from './commands/createDeviceLine';
import { createFakeScreen } from './fakeHome';

/** For tests: a line to a device of that home, and all that decides over its commands. */
export function createFakeLine(home: LiveHome, pk: ResourceId) {
  const screen = createFakeScreen();
  const dialog = createStore(false);
  const connection = createStore(true);
  const firmware = createStore(false);
  const send = vi.fn<UserWebsocket['send']>(async () => ({ type: 'WS', ok: true }));
  const isAnswering = vi.fn<UserWebsocket['isAnswering']>(async () => connection.getSnapshot());
  const line = createDeviceLine(pk, screen, {
    home,
    socket: {
      send,
      isAnswering,
      isOpen: connection.getSnapshot,
      subscribe: connection.subscribe,
    },
    firmware: {
      isBlocked: firmware.getSnapshot,
      subscribe: (_, listener) => firmware.subscribe(listener),
    },
    dialog,
    whenShown(run) {
      run();
      return () => undefined;
    },
    panelOwner: { sessionGeneration: 0, policyGeneration: 0 },
  });
  return {
    line,
    screen,
    send,
    isAnswering,
    open: dialog.publish,
    connect: connection.publish,
    requireUpdate: firmware.publish,
    sent: (command: OutgoingMessage['command'] = 'update_state') =>
      send.mock.calls.map(([message]) => message).filter((message) => message.command === command),
  };
}
