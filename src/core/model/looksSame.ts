import type { Registration } from './types';

/** Whether two records hold the very same values, but for the named field. */
function isSameBut(field: string, held: object, next: object): boolean {
  const before = new Map<string, unknown>(Object.entries(held));
  const after = new Map<string, unknown>(Object.entries(next));
  return [...before.keys(), ...after.keys()].every(
    (each) => each === field || before.get(each) === after.get(each),
  );
}

/**
 * Whether a device looks the same after news of it. Devices report all day what has not changed, each
 * time in a newer version, which no screen shows.
 */
export function looksSame(held: Registration | null, next: Registration | null): boolean {
  if (!held || !next || held === next) return held === next;
  // A gateway's status names the versions without which its datapoints are not known.
  if (next.device.gateway_status) return false;
  const before = Object.values(held.device.channels);
  const channels = Object.values(next.device.channels);
  return (
    isSameBut('device', held, next) &&
    isSameBut('channels', held.device, next.device) &&
    channels.length === before.length &&
    channels.every((channel, at) => isSameBut('version', before[at] ?? {}, channel))
  );
}
