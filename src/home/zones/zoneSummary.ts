import type { Channel, Registration, Zone } from '../../core/model/types';
import { isLight } from '../deviceCategories';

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

export function buildZoneSummary(zone: Pick<Zone, 'registrations'>): ZoneSummary {
  const registrations = zone.registrations ?? [];
  const online = registrations.filter(isOnline);
  const channels = online.flatMap(channelsOf);
  const temperatures = readings(channels, 'temp');
  const powers = readings(channels, 'power');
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

function readings(channels: readonly Channel[], field: string): number[] {
  return channels.flatMap(({ data }) => reading(data?.[field]) ?? []);
}

function reading(value: unknown): number | null {
  const isFilled = typeof value === 'string' ? value.trim() !== '' : typeof value === 'number';
  return isFilled && Number.isFinite(Number(value)) ? Number(value) : null;
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
