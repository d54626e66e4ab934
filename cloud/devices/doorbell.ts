import type { Cloud } from '../cloud.ts';
import type { Channel, ChannelData, Installed } from '../records.ts';
import { accept } from './accept.ts';
import type { Command } from './accept.ts';
import { change, later } from './reports.ts';

const PERCENT = { low: 0, high: 100, managedFrom: 0 };
const DISTANCE = { low: 1, high: 3000, managedFrom: 0 };
const CONFIGURATION = {
  accepts: {
    free_brightness: PERCENT,
    welcome_brightness: PERCENT,
    trigger_brightness: PERCENT,
    trigger_distance_mm: DISTANCE,
    welcome_distance_mm: DISTANCE,
  },
};
/** The welcome zone is at least this much deeper. */
const LEAST_GAP_MM = 20;
const RINGING_MS = 3000;

export function takeDoorbellCommand(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  command: Command,
): string | void {
  if (channel.index !== 0) return 'no such channel';
  if ('action' in command.data) {
    if (command.data.action !== 'ring') return 'unknown action';
    if (installed.settings.lock === 1) return 'locked';
    return ring(cloud, installed, channel);
  }
  const sent = accept(CONFIGURATION, command);
  if (typeof sent === 'string') return sent;
  const next = { ...channel.data, ...sent };
  if (Number(next.welcome_distance_mm) < Number(next.trigger_distance_mm) + LEAST_GAP_MM) {
    return 'zones too close';
  }
  change(cloud, installed, channel, sent);
}

/** Rings for a while. */
export function ring(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  along: ChannelData = {},
) {
  change(cloud, installed, channel, { ...along, ringing: true });
  later(cloud, installed, 'ringing', RINGING_MS, () =>
    change(cloud, installed, channel, { ringing: false }),
  );
}

/** Someone stands in front of the bell, or leaves. */
export function seeVisitor(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  patch: ChannelData,
) {
  const { data } = channel;
  const distance = Number(patch.distance_mm);
  const mode =
    distance <= Number(data.trigger_distance_mm)
      ? 'trigger'
      : distance <= Number(data.welcome_distance_mm)
        ? 'welcome'
        : 'free';
  const enters = mode === 'trigger' && data.mode !== 'trigger';
  if (enters && installed.settings.lock !== 1) ring(cloud, installed, channel, { ...patch, mode });
  else change(cloud, installed, channel, { ...patch, mode });
}
