import { deviceKindOf } from '../../core/model/deviceKinds';
import type { Channel, Registration, Zone } from '../../core/model/types';

/** What a room's card says of its devices. */
export interface ZoneSummary {
  deviceCount: number;
  onlineCount: number;
  offlineCount: number;
  /** Outputs that shine, of all outputs of lights. */
  lightsOn: number;
  lightsTotal: number;
  /** Mean in °C and sum in W of what the devices report now; null when none does. */
  temperature: number | null;
  power: number | null;
}

const summaries = new WeakMap<Zone, ZoneSummary>();

/** A room whose devices did not change keeps its figures: other rooms' reports cost it nothing. */
export function zoneSummaryOf(zone: Zone): ZoneSummary {
  const summary = summaries.get(zone) ?? buildZoneSummary(zone);
  summaries.set(zone, summary);
  return summary;
}

export function buildZoneSummary(zone: Pick<Zone, 'registrations'>): ZoneSummary {
  const registrations = zone.registrations ?? [];
  const online = registrations.filter(isOnline);
  const temperatures = readings(online, 'temp');
  const powers = readings(
    online.filter((registration) => deviceKindOf(registration).measuresPower),
    'power',
  );
  return {
    deviceCount: registrations.length,
    onlineCount: online.length,
    offlineCount: registrations.length - online.length,
    lightsOn: online.filter(isLight).flatMap(channelsOf).filter(isOn).length,
    lightsTotal: registrations.filter(isLight).flatMap(channelsOf).length,
    temperature: temperatures.length ? sum(temperatures) / temperatures.length : null,
    power: powers.length ? sum(powers) : null,
  };
}

const isLight = (registration: Registration) => deviceKindOf(registration).category === 'lights';

function isOnline(registration: Registration): boolean {
  const online: unknown = registration?.device?.is_online;
  return online === true || online === 1;
}

/** Only a list counts: the keyed form belongs to devices that no room sums up. */
function channelsOf(registration: Registration): Channel[] {
  const channels: unknown = registration?.device?.channels;
  return Array.isArray(channels) ? channels.filter(Boolean) : [];
}

function isOn({ data }: Channel): boolean {
  return data?.['value'] === true || Boolean(reading(data?.['value']));
}

function readings(registrations: readonly Registration[], field: string): number[] {
  return registrations.flatMap(channelsOf).flatMap(({ data }) => reading(data?.[field]) ?? []);
}

function reading(value: unknown): number | null {
  const isFilled = typeof value === 'string' ? value.trim() !== '' : typeof value === 'number';
  return isFilled && Number.isFinite(Number(value)) ? Number(value) : null;
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
