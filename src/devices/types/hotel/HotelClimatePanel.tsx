import type { PlainRecord } from '../../../core/model/types';
import { localizeDigits } from '../../../i18n/digits';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import type { IconName } from '../../../ui/text/AppIcon';
import type { DeviceChannel } from '../../commands/deviceChannel';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { readNumber } from '../../tiles/deviceMetric';
import { TargetPanel } from '../../tiles/TargetPanel';
import {
  HOTEL_TARGET_MAX,
  HOTEL_TARGET_MIN,
  type HotelClimate,
  hotelTargetPatch,
} from './hotelState';

interface Tile {
  /** What a press asks for. */
  patch: PlainRecord;
  isOwn: (patch: PlainRecord) => boolean;
  label: PlainTextKey;
  description: PlainTextKey;
  icon: IconName;
  active: boolean;
}

/** One thermostat of a hotel room: its target, its fan, and whether it heats or cools. */
export function HotelClimatePanel({
  channel,
  climate,
}: {
  channel: DeviceChannel;
  climate: HotelClimate;
}) {
  const { index, temperature, heating } = climate;
  const name = i18n.t('home.hotelClimateZone', { number: localizeDigits(index) });
  const key = `term${index}_dtemp`;
  const targetState = channel.freeStateOf((patch) => key in patch);
  const target = readNumber(channel.wanted[key]);
  return (
    <TargetPanel
      device="hotel"
      name={name}
      icon="thermostat"
      {...{ temperature, target }}
      range={`${localizeDigits(`${HOTEL_TARGET_MIN}–${HOTEL_TARGET_MAX}`)} °C`}
      state={{ ...targetState, disabled: targetState.disabled || target === null }}
      onStep={(direction) =>
        channel.send(target === null ? null : hotelTargetPatch(index, target + direction))
      }
    >
      <DeviceControlGrid
        fixedColumns
        columns={3}
        gap={8}
        items={[fanTile(climate), modeTile(index, false, heating), modeTile(index, true, heating)]}
        renderItem={({ patch, isOwn, label, description, icon, active }) => (
          <DeviceCommandTile
            {...channel.stateOf(isOwn)}
            label={i18n.t(label)}
            description={i18n.t(description)}
            accessibilityLabel={`${name}, ${i18n.t(label)}`}
            {...{ icon, active }}
            onPress={() => channel.send(patch)}
          />
        )}
      />
    </TargetPanel>
  );
}

const fanTile = ({ index, fan }: HotelClimate): Tile => ({
  patch: { [`term${index}_fan`]: !fan },
  isOwn: (patch) => `term${index}_fan` in patch,
  label: 'home.hotelFan',
  description: fan ? 'public.on' : 'public.off',
  icon: fan ? 'fan-auto' : 'fan-off',
  active: fan,
});

const modeTile = (index: number, heats: boolean, isHeating: boolean): Tile => ({
  patch: { [`term${index}_mode`]: heats },
  isOwn: (patch) => patch[`term${index}_mode`] === heats,
  label: heats ? 'home.hotelHeating' : 'home.hotelCooling',
  description: 'home.hotelMode',
  icon: heats ? 'weather-sunny' : 'snowflake',
  active: heats === isHeating,
});
