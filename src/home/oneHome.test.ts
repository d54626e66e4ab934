import { expect, it } from 'vitest';
import type { Family, PlainRecord, Registration } from '../core/model/types';
import { createLiveHome } from '../core/family/liveHome';
import { createPanelRuntime } from '../core/panel/panelRuntime';
import { createFakeChance } from '../core/shapes/fakeChance';
import { createFirmwarePolicy } from '../devices/firmware/policy/createFirmwarePolicy';
import { createFirmwareFeed } from '../devices/firmware/policy/createFirmwareFeed';
import { deviceRows } from './devicesView/deviceRows';
import { floorPlanDevices } from './floorPlan/floorPlan';
import { buildZoneSummary, zoneSummaryOf } from './zones/zoneSummary';

/** Whatever order news come in must hold. `SEED=… npm test unit oneHome` repeats a run. */
const { seed, roll } = createFakeChance();
const STEPS = 4000;

const pick = <T>(list: readonly T[]): T => list[roll(list.length)]!;

const PKS = [1, 2, 3, 4];
const ROOMS = [10, 11];

/** What is true of a device. Every field says when it changed last. */
interface Truth {
  name: string;
  zonePK: number;
  isOnline: boolean;
  signal: number;
  backlight: number;
  needsUpdate: boolean;
  version: number;
  exists: boolean;
}
let clock = 0;
const truths = new Map<number, Truth>();
/** When each room got its name. */
const roomNames = new Map(ROOMS.map((pk) => [pk, 0]));
const roomName = (pk: number) => `Room ${roomNames.get(pk)}`;

function record(pk: number, truth: Truth): Registration {
  return {
    pk,
    name: truth.name,
    family: { pk: 1 },
    zone: { pk: truth.zonePK, name: roomName(truth.zonePK) },
    permission: { edit: true },
    floor_plan_active: true,
    floor_plan_x: pk,
    floor_plan_y: pk,
    device: {
      pk: 100 + pk,
      device_id: `lamp-${pk}`,
      ui_type: 1,
      is_online: truth.isOnline,
      rssi: truth.signal,
      needs_firmware_update: truth.needsUpdate,
      settings: { lock: 0, backlight: truth.backlight },
      channels: [{ index: 0, version: truth.version, data: { value: truth.version % 2 } }],
    },
  };
}

const snapshot = (): Family => ({
  pk: 1,
  name: 'Home',
  permission: { edit: true },
  zones: ROOMS.map((pk) => ({
    pk,
    name: roomName(pk),
    permission: { level: 1 },
    registrations: [...truths]
      .filter(([, { exists, zonePK }]) => exists && zonePK === pk)
      .map(([device, truth]) => record(device, truth)),
  })),
});

it(`shows one truth to all readers, and never an older one (seed ${seed})`, () => {
  for (const pk of PKS) {
    truths.set(pk, {
      name: 'Lamp 0',
      zonePK: pick(ROOMS),
      isOnline: true,
      signal: 0,
      backlight: 0,
      needsUpdate: false,
      version: 1,
      exists: true,
    });
  }
  const live = createLiveHome();
  const panel = createPanelRuntime(live);
  panel.publish({ enabled: true, status: 'ready' });
  const policy = createFirmwarePolicy();
  createFirmwareFeed({
    policy,
    home: live,
    socket: {
      send: async () => ({ type: 'WS', ok: true }),
      subscribe: () => () => undefined,
      subscribeConnection: () => () => undefined,
    },
    foreground: { getSnapshot: () => false, subscribe: () => () => undefined },
    session: { getSnapshot: () => ({ generation: 1 }) },
    requestDetail: async () => ({ ok: false, problem: 'TIMEOUT_ERROR', data: null }),
    requestMetadata: async () => ({ ok: false, problem: 'TIMEOUT_ERROR', data: null }),
    refreshHome: () => undefined,
    onAmbiguous: () => undefined,
  }).start();

  /** Replies on their way, with what was true when they were asked for. */
  let replies: (() => void)[] = [];
  const askForHome = () => {
    const [askedAt, answer] = [live.moment(), snapshot()];
    replies.push(() => live.takeHome(answer, askedAt));
  };
  const askForDevice = () => {
    const pk = pick(PKS);
    const truth = truths.get(pk)!;
    if (!truth.exists) return;
    const [askedAt, answer] = [live.moment(), record(pk, truth)];
    replies.push(() => live.takeReply(answer, askedAt));
  };
  const change = (fields: (truth: Truth) => Partial<Truth>) => {
    const pk = pick(PKS);
    clock += 1;
    const truth = { ...truths.get(pk)!, ...fields(truths.get(pk)!) };
    truths.set(pk, truth);
    return { ...record(pk, truth).device, pk, truth };
  };
  const report = (pk: number, device: PlainRecord) => live.takeReport({ pk, device });

  const steps: (() => unknown)[] = [
    askForHome,
    askForDevice,
    () => replies.splice(roll(replies.length + 1), 1)[0]?.(),
    () => replies.splice(roll(replies.length + 1), 1)[0]?.(),
    () => (replies = roll(8) ? replies : []),
    () => {
      const { pk, is_online, rssi } = change(({ isOnline }) => ({
        isOnline: !isOnline,
        signal: clock,
      }));
      report(pk, { is_online, rssi });
    },
    () => {
      const { pk, channels } = change(({ version }) => ({ version: version + 1 }));
      report(pk, { channels });
    },
    () => {
      const { pk, needs_firmware_update } = change(() => ({ needsUpdate: roll(2) > 0 }));
      report(pk, { needs_firmware_update });
    },
    () => {
      const { pk, settings } = change(() => ({ backlight: clock % 101 }));
      live.takeSettings(pk, {
        ...settings,
        networkled: 0,
        localapi: 0,
        pushbutton: 0,
        holdbutton: 0,
      });
    },
    // A device's name and room: only replies tell of them, no live report.
    () => change(() => ({ name: `Lamp ${clock}` })),
    () => change(() => ({ zonePK: pick(ROOMS) })),
    () => {
      if (roll(6)) return;
      const { pk, truth } = change(({ exists }) => ({ exists: !exists }));
      if (!truth.exists) live.remove(pk);
    },
    () => {
      const pk = pick(ROOMS);
      clock += 1;
      roomNames.set(pk, clock);
      // Somebody else may have done it.
      if (roll(2)) return;
      live.takeRoom({ pk, name: roomName(pk) });
      ownNames.set(pk, clock);
    },
    () => live.show({ isShown: roll(10) > 0, isConfirmed: roll(2) > 0 }),
  ];

  /** Names that the user gave: no older one comes back. */
  const ownNames = new Map<number, number>();
  let last = new Map<number, Registration>();
  const number = (name: string) => Number(name.split(' ')[1]);
  live.takeHome(snapshot(), live.moment());
  for (let step = 0; step < STEPS; step += 1) {
    pick(steps)();
    const where = `seed ${seed}, step ${step}`;
    const { family } = live.getSnapshot();
    const zones = family?.zones ?? [];
    const seen = new Map(
      zones.flatMap((zone) => zone.registrations.map((device) => [Number(device.pk), device])),
    );

    zones.forEach(({ pk, name }) =>
      expect(number(name), where).toBeGreaterThanOrEqual(ownNames.get(Number(pk)) ?? 0),
    );
    // Every reader sees the same device.
    expect(panel.getSnapshot().family, where).toBe(family);
    for (const pk of PKS) expect(live.device(pk), where).toBe(seen.get(pk) ?? null);
    const rows = deviceRows(zones, 'all', 9).flatMap((row) =>
      row.kind === 'devices' ? row.pks : [],
    );
    expect(rows, where).toEqual([...seen.keys()]);
    expect(floorPlanDevices(zones), where).toHaveLength(seen.size);
    zones.forEach((zone) => expect(zoneSummaryOf(zone), where).toEqual(buildZoneSummary(zone)));
    for (const [pk, { device, zone }] of seen) {
      const truth = truths.get(pk)!;
      expect(policy.isBlocked(pk), where).toBe(device.needs_firmware_update);
      expect(zones.find((room) => room.pk === zone?.pk)?.registrations, where).toContain(
        seen.get(pk),
      );
      // What is reported live is never behind.
      expect(truth.exists, where).toBe(true);
      expect([device.is_online, device.rssi], where).toEqual([truth.isOnline, truth.signal]);
      expect(device.needs_firmware_update, where).toBe(truth.needsUpdate);
      expect(device.settings?.['backlight'], where).toBe(truth.backlight);
      expect(device.channels, where).toMatchObject([{ version: truth.version }]);
      // What only replies tell never goes back.
      const before = last.get(pk);
      if (before) {
        expect(number(seen.get(pk)!.name), where).toBeGreaterThanOrEqual(number(before.name));
      }
    }
    if (family) last = seen;
  }
});
