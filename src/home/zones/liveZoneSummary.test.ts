import { expect, it, vi } from 'vitest';
import type { PlainRecord, Registration, Zone } from '../../core/model/types';
import { UserWebSocketSubscriptions } from '../../core/socket/subscriptions';
import { createLiveZoneSummary } from './liveZoneSummary';

const light = (pk: number, value: number): Registration => ({
  pk,
  name: 'Light',
  device: {
    pk,
    device_id: `light-${pk}`,
    ui_type: 1,
    is_online: true,
    channels: [{ index: 0, version: 1, data: { value } }],
  },
});
const zone = (...registrations: Registration[]): Zone => ({
  pk: 1,
  name: 'Hall',
  permission: { level: 2 },
  registrations,
});

function shown(initial: Zone) {
  const socket = new UserWebSocketSubscriptions();
  const summary = createLiveZoneSummary(initial, socket);
  const redraw = vi.fn();
  summary.subscribe(redraw);
  let version = 1;
  const report = (pk: number, data: PlainRecord) => {
    const channels = [{ index: 0, version: (version += 1), data }];
    const registration = { pk, device: { channels } };
    socket.publish('new_state', pk, { command: 'new_state', registration });
  };
  return { summary, redraw, report };
}

it('follows the devices of its room and speaks up only when a figure changes', () => {
  const room = zone(light(1, 0), light(2, 0));
  const { summary, redraw, report } = shown(room);
  const stop = summary.follow(room);
  report(9, { value: 1 });
  report(1, { value: 0 });
  expect(redraw).not.toHaveBeenCalled();
  report(2, { value: 1 });
  expect(redraw).toHaveBeenCalledOnce();
  expect(summary.getSnapshot().lightsOn).toBe(1);

  stop();
  report(1, { value: 1 });
  expect(summary.getSnapshot().lightsOn).toBe(1);
});

it('takes the room as the home lists it anew, and nothing of a room that is closed', () => {
  const { summary } = shown(zone(light(1, 1)));
  summary.follow(zone(light(1, 1), light(2, 1)));
  expect(summary.getSnapshot().lightsOn).toBe(2);
  summary.follow({ ...zone(light(1, 1)), permission: { level: 4 } });
  expect(summary.getSnapshot().deviceCount).toBe(0);
});
