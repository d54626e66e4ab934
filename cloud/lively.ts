import { writeTime } from './calendar.ts';
import type { Cloud } from './cloud.ts';
import { change } from './devices/reports.ts';
import type { ChannelData, Installed } from './records.ts';
import { schedule } from './scenes.ts';

/** How far a reading wanders, and in which steps. */
interface Drift {
  key: string;
  low: number;
  high: number;
  step: number;
  /** Only while this key is on. */
  while?: string;
}

const DRIFTS: Readonly<Record<number, readonly Drift[]>> = {
  6: [{ key: 'temp', low: 21, high: 24, step: 0.1 }],
  8: [
    { key: 'voltage', low: 226, high: 233, step: 0.4 },
    { key: 'power', low: 88, high: 101, step: 1.5, while: 'value' },
  ],
  10: [{ key: 'noise', low: 31, high: 52, step: 2.5, while: 'value' }],
  11: [
    { key: 'temp', low: 22, high: 24.5, step: 0.1 },
    { key: 'humi', low: 36, high: 46, step: 1 },
  ],
  23: [
    { key: 'temp_water', low: 42, high: 50, step: 0.5, while: 'power' },
    { key: 'pressure', low: 1.3, high: 1.6, step: 0.01 },
  ],
  25: [{ key: 'term1_temp', low: 21, high: 24, step: 0.1 }],
  // Its first datapoint is the supply's temperature.
  30: [{ key: 'value', low: 46, high: 51, step: 0.5 }],
};

const EVERY_MS = 4000;
const SOON_MS = 120_000;

/** Lets readings drift, one device at a time, and a scene run two minutes after the start. */
export function liven(cloud: Cloud) {
  const scene = cloud.world.scenes.get(1);
  const moment = scene?.moments[0];
  if (scene && moment) {
    moment.time = writeTime(new Date(cloud.clock.now() + SOON_MS));
    schedule(cloud, scene);
  }
  wander(cloud);
}

function wander(cloud: Cloud) {
  cloud.clock.after(EVERY_MS, () => {
    const drifting = [...cloud.world.devices.values()].filter(
      ({ product, online }) => online && product.uiType in DRIFTS,
    );
    const device = drifting[Math.floor(Math.random() * drifting.length)];
    if (device) drift(cloud, device);
    wander(cloud);
  });
}

function drift(cloud: Cloud, device: Installed) {
  const channel = device.channels[0];
  if (!channel) return;
  const patch: Record<string, unknown> = {};
  for (const entry of DRIFTS[device.product.uiType] ?? []) {
    if (entry.while && !Number(channel.data[entry.while])) continue;
    // A reading that no healthy device shows must not heal by itself.
    const reading = Number(channel.data[entry.key]);
    if (reading < entry.low || reading > entry.high) continue;
    patch[entry.key] = wandered(entry, channel.data);
  }
  if (Object.keys(patch).length > 0) change(cloud, device, channel, patch);
}

function wandered({ key, low, high, step }: Drift, data: ChannelData): number {
  const next = Number(data[key]) + (Math.random() < 0.5 ? -step : step);
  return Number(Math.min(high, Math.max(low, next)).toFixed(2));
}
