import { describe, expect, it, vi } from 'vitest';
import { registerMergeRule } from '../model/mergeRules';
import type { Channel, Device, Family, Registration } from '../model/types';
import { createLiveHome } from './liveHome';

const channel = (value: number, version?: number): Channel => ({
  index: 0,
  version,
  data: { value },
});
const lamp = (pk: number, fields: Partial<Device> = {}): Registration => ({
  pk,
  name: `Lamp ${pk}`,
  permission: { edit: true },
  device: {
    pk: 100 + pk,
    device_id: `lamp-${pk}`,
    ui_type: 1,
    is_online: true,
    channels: [channel(0, 5)],
    ...fields,
  },
});
const home = (hall: Registration[], kitchen: Registration[] = []): Family => ({
  pk: 1,
  name: 'Home',
  zones: [
    { pk: 10, name: 'Hall', permission: { level: 1 }, registrations: hall },
    { pk: 11, name: 'Kitchen', permission: { level: 3 }, registrations: kitchen },
  ],
});

function setUp(listed = home([lamp(1), lamp(2)], [lamp(3)])) {
  const live = createLiveHome();
  live.takeHome(listed, live.moment());
  live.show({ isShown: true, isConfirmed: true });
  const report = (pk: number, device: Partial<Device>) => live.takeReport({ pk, device });
  const rooms = () =>
    live.getSnapshot().family?.zones.map((zone) => zone.registrations.map(({ pk }) => pk));
  return { live, report, rooms, device: (pk: number) => live.device(pk)?.device };
}

describe('news and replies', () => {
  it('a reply that was asked for earlier changes nothing that was reported since', () => {
    const { live, report, device } = setUp();
    const askedAt = live.moment();
    report(1, { is_online: false, channels: [channel(1)] });
    live.takeHome(
      home([lamp(1, { rssi: 40, channels: [channel(0)] }), lamp(2)], [lamp(3)]),
      askedAt,
    );
    expect(device(1)).toMatchObject({
      is_online: false,
      rssi: 40,
      channels: [{ data: { value: 1 } }],
    });
    live.takeHome(home([lamp(1, { channels: [channel(0)] }), lamp(2)], [lamp(3)]), live.moment());
    expect(device(1)).toMatchObject({ is_online: true, channels: [{ data: { value: 0 } }] });
  });

  it('versions decide between the states of a channel, whenever they were asked for', () => {
    const { live, report, device } = setUp();
    const askedAt = live.moment();
    report(1, { channels: [channel(1, 6)] });
    live.takeHome(home([lamp(1, { channels: [channel(2, 7)] })]), askedAt);
    expect(device(1)?.channels).toMatchObject([{ version: 7, data: { value: 2 } }]);
    live.takeHome(home([lamp(1, { channels: [channel(0, 5)] })]), live.moment());
    expect(device(1)?.channels).toMatchObject([{ version: 7, data: { value: 2 } }]);
  });

  it('of two replies the one that was asked for last counts, whichever comes last', () => {
    const { live } = setUp();
    const [first, second] = [live.moment(), live.moment()];
    live.takeReply({ ...lamp(1), name: 'New', zone: { pk: 10 } }, second);
    live.takeHome(home([{ ...lamp(1), name: 'Old' }]), first);
    expect(live.device(1)?.name).toBe('New');
  });

  it('another device behind the same registration starts afresh, and reports of the old one are void', () => {
    const { live, report, device } = setUp();
    report(1, { is_online: false, channels: [channel(1, 9)] });
    live.takeHome(home([lamp(1, { device_id: 'new', channels: [channel(0, 1)] })]), live.moment());
    report(1, { device_id: 'lamp-1', channels: [channel(1, 10)] });
    expect(device(1)).toMatchObject({
      device_id: 'new',
      is_online: true,
      channels: [{ version: 1, data: { value: 0 } }],
    });
  });

  it('takes rights from a report without a device, and their absence from a reply', () => {
    const { live } = setUp();
    live.takeReport({ pk: 1, name: 'Other', permission: { edit: false } });
    expect(live.device(1)).toMatchObject({ name: 'Lamp 1', permission: { edit: false } });
    const { permission: _, ...bare } = lamp(1);
    live.takeHome(home([bare]), live.moment());
    expect(live.device(1)).not.toHaveProperty('permission');
  });

  it('lets a kind of device have the last word on its own state', () => {
    registerMergeRule('bridge', (held, _, merged) => (merged.device.rssi === 0 ? held : merged));
    const { report, device } = setUp(home([lamp(1, { ui_type: 15, rssi: 50 })]));
    report(1, { rssi: 0 });
    expect(device(1)?.rssi).toBe(50);
  });
});

describe('devices that come, go and move', () => {
  it('a deleted device does not come back with a reply from before', () => {
    const { live, rooms } = setUp();
    const askedAt = live.moment();
    live.remove(1);
    live.takeHome(home([lamp(1), lamp(2)], [lamp(3)]), askedAt);
    live.takeReply({ ...lamp(1), zone: { pk: 10 } }, askedAt);
    expect(rooms()).toEqual([[2], [3]]);
  });

  it('a new device and a moved one stand where the newest reply puts them', () => {
    const { live, rooms } = setUp();
    const askedAt = live.moment();
    const family = { pk: 1 };
    live.takeReply({ ...lamp(4), family, zone: { pk: 11 } }, live.moment());
    live.takeReply({ ...lamp(1), family, zone: { pk: 11 } }, live.moment());
    live.takeReply({ ...lamp(5), family: { pk: 2 }, zone: { pk: 11 } }, live.moment());
    expect(rooms()).toEqual([[2], [1, 3, 4]]);
    expect(live.access(1)).toMatchObject({ canView: true, canUse: false });
    live.takeHome(home([lamp(1), lamp(2)], [lamp(3)]), askedAt);
    expect(rooms()).toEqual([[2], [1, 3, 4]]);
    live.takeHome(home([lamp(1), lamp(2)], [lamp(3)]), live.moment());
    expect(rooms()).toEqual([[1, 2], [3]]);
  });
});

describe('the name of the home and the rooms that the user changes', () => {
  const names = ({ live }: ReturnType<typeof setUp>) => {
    const { family } = live.getSnapshot();
    return [family?.name, ...(family?.zones ?? []).map(({ name }) => name)];
  };

  it('are as the service answered, also when an older home comes later', () => {
    const shown = setUp();
    const { live } = shown;
    const askedAt = live.moment();
    live.takeRoom({ pk: 10, name: 'Lobby' });
    live.takeRoom({ pk: 12, name: 'Attic', permission: { level: 1 } }, 1);
    live.removeRoom(11);
    live.takeSummary({ pk: 1, name: 'Cabin' });
    expect(names(shown)).toEqual(['Cabin', 'Lobby', 'Attic']);
    expect(live.device(1)?.zone).toEqual({ pk: 10, name: 'Lobby' });
    expect([live.device(3), live.pks()]).toEqual([null, [1, 2]]);
    live.takeHome(home([lamp(1), lamp(2)], [lamp(3)]), askedAt);
    expect(names(shown)).toEqual(['Cabin', 'Lobby', 'Attic']);
    expect(live.device(3)).toBeNull();
    // Somebody else has changed them since.
    live.takeHome(home([lamp(1)]), live.moment());
    expect(names(shown)).toEqual(['Home', 'Hall', 'Kitchen']);
  });

  it('are of no concern to another home', () => {
    const shown = setUp();
    shown.live.takeRoom({ pk: 12, name: 'Attic', permission: { level: 1 } }, 2);
    shown.live.takeRoom({ pk: 13, name: 'Cellar', permission: { level: 1 } });
    shown.live.removeRoom(14);
    shown.live.takeSummary({ pk: 2, name: 'Cabin' });
    expect(names(shown)).toEqual(['Home', 'Hall', 'Kitchen']);
  });
});

describe('readers', () => {
  it('see the same objects wherever nothing changed', () => {
    const { live, report } = setUp();
    const heard = vi.fn();
    live.subscribe(heard);
    const before = live.getSnapshot().family!;
    report(1, { is_online: true, channels: [channel(0, 5)] });
    live.takeHome(home([lamp(1), lamp(2)], [lamp(3)]), live.moment());
    expect(live.getSnapshot().family).toBe(before);
    expect(heard).not.toHaveBeenCalled();
    report(1, { channels: [channel(1, 6)] });
    const after = live.getSnapshot().family!;
    expect(after.zones[1]).toBe(before.zones[1]);
    expect(after.zones[0]!.registrations[1]).toBe(before.zones[0]!.registrations[1]);
    expect(after.zones[0]!.registrations[0]).toBe(live.device(1));
  });

  it('of one device hear every report about it, also one that changes nothing, and no other', () => {
    const { live, report } = setUp();
    const heard = vi.fn();
    const stop = live.follow(1, heard);
    report(1, { channels: [channel(0, 5)] });
    report(2, { channels: [channel(1, 6)] });
    expect(heard.mock.calls).toEqual([[new Set([0])]]);
    stop();
    report(1, { channels: [channel(1, 7)] });
    expect(heard).toHaveBeenCalledTimes(1);
  });

  it('see no home while another one loads, and the old one with its latest news if that fails', () => {
    const { live, report, device } = setUp();
    live.show({ isShown: false, isConfirmed: false });
    expect([live.getSnapshot().family, live.device(1)]).toEqual([null, null]);
    report(1, { is_online: false });
    live.show({ isShown: true, isConfirmed: true });
    expect(device(1)?.is_online).toBe(false);
  });

  it('who wait for the rights learn whether they hold', async () => {
    const { live } = setUp();
    const gaveUp = new AbortController();
    live.show({ isShown: true, isConfirmed: false });
    const answers = [live.confirmed(), live.confirmed(gaveUp.signal)];
    gaveUp.abort();
    live.show({ isShown: true, isConfirmed: true });
    expect(await Promise.all(answers)).toEqual([true, false]);
    live.show({ isShown: true, isConfirmed: false });
    const last = live.confirmed();
    live.clear();
    expect(await last).toBe(false);
  });
});

describe('a home as the last run left it', () => {
  function setUpEarlier() {
    const live = createLiveHome();
    live.takeEarlier(home([lamp(1), lamp(2)]), 1234);
    const value = (pk: number) => Object.values(live.device(pk)?.device.channels ?? {})[0];
    return { live, value };
  }

  it('is never confirmed, and says of when it is, until the service has told of it', async () => {
    const { live } = setUpEarlier();
    live.show({ isShown: true, isConfirmed: true });
    expect(live.getSnapshot()).toMatchObject({ isConfirmed: false, asOf: 1234 });
    const confirmed = live.confirmed();
    live.takeHome(home([lamp(1)]), live.moment());
    expect(await confirmed).toBe(true);
    expect(live.getSnapshot().asOf).toBeNull();
    expect(live.device(2)).toBeNull();
  });

  it('gives way to everything newer, whatever its versions say', () => {
    const { live, value } = setUpEarlier();
    const askedAt = live.moment();
    live.takeReport({ pk: 2, device: { channels: [channel(1, 2)] } });
    expect(value(2)).toMatchObject({ version: 5 });
    // Both lamps were reset since: their versions began anew.
    const reset = { channels: [channel(0, 1)] };
    live.takeHome(home([lamp(1, reset), lamp(2, reset)]), askedAt);
    expect(value(1)).toMatchObject({ version: 1 });
    expect(value(2)).toMatchObject({ version: 2, data: { value: 1 } });
  });
});

it('is read anew at once when it is doubted, and for later doubts once more after 30 s', () => {
  vi.useFakeTimers();
  const home = createLiveHome();
  const read = vi.fn();
  home.whenDoubted(read);
  home.doubt();
  expect(read).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(10_000);
  home.doubt();
  home.doubt();
  vi.advanceTimersByTime(19_999);
  expect(read).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(100_000);
  expect(read).toHaveBeenCalledTimes(2);
  home.doubt();
  home.doubt();
  home.clear();
  vi.advanceTimersByTime(100_000);
  expect(read).toHaveBeenCalledTimes(3);
  vi.useRealTimers();
});
