import { vi } from 'vitest';
import type { AccessLevel } from '../../core/model/access';
import type { Device, PlainRecord, Registration } from '../../core/model/types';
import { createStore } from '../../core/shapes/store';
import type { OutgoingMessage } from '../../core/socket/protocol';
import type { SendOptions, UserWebSocketSendResult } from '../../core/socket/sending';
import { createFakeHome, createFakeScreen } from '../fakeHome';
import '../host/mergeRules';
import type { SpecialDevicePorts } from './watchDevice';

type Send = (message: OutgoingMessage, options?: SendOptions) => Promise<UserWebSocketSendResult>;

/** For tests: a special device in the live home, with all that its controller works with. */
export function createFakeSpecial(
  uiType: number,
  state: PlainRecord,
  marks: Partial<Registration> = {},
) {
  const { live, listed, load, beginLoad } = createFakeHome({
    states: [state],
    version: 100,
    ui_type: uiType,
  });
  const screen = createFakeScreen();
  const dialog = createStore(false);
  const connection = createStore(true);
  const firmware = createStore(false);
  const send = vi.fn<Send>(async () => ({ type: 'WS', ok: true }));

  /** The home is read anew. */
  function list(device: Partial<Device> = {}, level: AccessLevel = 1): void {
    load(level, { ...listed, ...marks, device: { ...listed.device, ...device } });
  }
  list();

  const ports: SpecialDevicePorts = {
    pk: listed.pk,
    home: live,
    send,
    owner: screen,
    dialog,
    panelOwner: { sessionGeneration: 0, policyGeneration: 0 },
    connection: {
      isOpen: connection.getSnapshot,
      subscribe: connection.subscribe,
      isAnswering: async () => connection.getSnapshot(),
    },
    firmware: {
      isBlocked: firmware.getSnapshot,
      subscribe: (_, listener) => firmware.subscribe(listener),
    },
  };
  return {
    ports,
    live,
    screen,
    send,
    list,
    beginLoad,
    open: dialog.publish,
    connect: connection.publish,
    requireUpdate: firmware.publish,
    /** The device speaks. */
    report: (data: PlainRecord, version?: number, device: Partial<Device> = {}) =>
      live.takeReport({
        pk: listed.pk,
        device: { channels: [{ index: 0, data, version }], ...device },
      }),
    sent: (command: OutgoingMessage['command'] = 'update_state') =>
      send.mock.calls.map(([message]) => message).filter((message) => message.command === command),
  };
}
