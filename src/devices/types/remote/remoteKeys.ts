import type { PlainRecord } from '../../../core/model/types';
import type { PlainTextKey } from '../../../i18n/i18n';
import type { IconName } from '../../../ui/text/AppIcon';
import { slotKey } from '../../commands/deviceCommandBuilder';
import { readFlag } from '../../tiles/deviceMetric';

/** A button of a remote that the device has learned, or can learn. */
export interface RemoteKey {
  /** The slot in which the device keeps its code, from 1 on. */
  slot: number;
  label: PlainTextKey;
  icon: IconName;
}

type Row = readonly [label: PlainTextKey, icon: IconName];

const keysFrom = (first: number, rows: readonly Row[]): RemoteKey[] =>
  rows.map(([label, icon], at) => ({ slot: first + at, label, icon }));

const MEDIA_KEYS = keysFrom(1, [
  ['home.irPower', 'power'],
  ['home.irStandby', 'power-cycle'],
  ['home.irMenu', 'menu'],
  ['home.irVolumeUp', 'volume-high'],
  ['home.irVolumeDown', 'volume-low'],
  ['home.irChannelUp', 'chevron-up'],
  ['home.irChannelDown', 'chevron-down'],
  ['home.irUp', 'arrow-up'],
  ['home.irDown', 'arrow-down'],
  ['home.irLeft', 'arrow-left'],
  ['home.irRight', 'arrow-right'],
  ['home.irSelect', 'square'],
]);
const CLIMATE_KEYS = keysFrom(MEDIA_KEYS.length + 1, [
  ['home.irClimatePower', 'power'],
  ['home.irHeat', 'white-balance-sunny'],
  ['home.irCool', 'snowflake'],
  ['home.irFan', 'weather-windy'],
  ['home.irEco', 'leaf'],
]);
export const IR_REMOTE_COMMANDS = { media: MEDIA_KEYS, climate: CLIMATE_KEYS };

const SHUTTER_KEYS: readonly Row[] = [
  ['home.rfUp', 'arrow-up'],
  ['home.rfStop', 'stop'],
  ['home.rfDown', 'arrow-down'],
];
/** Seven remotes of three buttons each. */
export const RF_REMOTE_GROUPS: readonly (readonly RemoteKey[])[] = Array.from(
  { length: 7 },
  (_, at) => keysFrom(1 + at * SHUTTER_KEYS.length, SHUTTER_KEYS),
);

export const isLearned = (data: PlainRecord, { slot }: RemoteKey) => readFlag(data[slotKey(slot)]);

export const countLearned = (data: PlainRecord, keys: readonly RemoteKey[]) =>
  keys.filter((key) => isLearned(data, key)).length;

export function rfRemoteSummary(data: PlainRecord) {
  const counts = RF_REMOTE_GROUPS.map((keys) => countLearned(data, keys));
  return {
    learned: counts.reduce((total, count) => total + count, 0),
    /** Remotes with any button learned, and with all of them. */
    learnedGroups: counts.filter((count) => count > 0).length,
    completeGroups: counts.filter((count) => count === SHUTTER_KEYS.length).length,
  };
}

/** Sends the code of a button, or has the device learn it. */
export const remoteCommandPatch = (
  { slot }: Pick<RemoteKey, 'slot'>,
  learns: boolean,
): PlainRecord => ({
  pairing: learns ? 1 : 0,
  channel: slot,
});
