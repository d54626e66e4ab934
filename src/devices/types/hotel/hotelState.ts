import type { PlainRecord } from '../../../core/model/types';
import type { PlainTextKey } from '../../../i18n/i18n';
import type { IconName } from '../../../ui/text/AppIcon';
import { readFlag, readNumber } from '../../tiles/deviceMetric';

export interface HotelLight {
  key: string;
  isBedside: boolean;
  /** Counted from one, bedside lights by themselves. */
  number: number;
  active: boolean;
}

/** One thermostat of the room. */
export interface HotelClimate {
  index: 1 | 2;
  /** In °C, like the target. */
  temperature: number | null;
  target: number | null;
  fan: boolean;
  /** Cools otherwise. */
  heating: boolean;
}

/** What a guest can ask for with a button. */
export interface HotelService {
  key: string;
  label: PlainTextKey;
  icon: IconName;
}

/** Rooms whose buttons call for tea and coffee, in place of cleaning and laundry. */
export type HotelVariant = 'hotel' | 'quenda';

const DND: HotelService = { key: 'ring_dnd', label: 'home.hotelDnd', icon: 'bell-off-outline' };

export const HOTEL_SERVICES: Readonly<Record<HotelVariant, readonly HotelService[]>> = {
  hotel: [
    DND,
    { key: 'ring_clean', label: 'home.hotelCleaning', icon: 'broom' },
    { key: 'ring_laundry', label: 'home.hotelLaundry', icon: 'washing-machine' },
  ],
  quenda: [
    DND,
    { key: 'ring_clean', label: 'home.quendaTea', icon: 'tea' },
    { key: 'ring_laundry', label: 'home.quendaCoffee', icon: 'coffee' },
  ],
};

interface Layout {
  lights: number;
  /** How many bedside lights there are. They come after the others. */
  bedside: number;
  climates: readonly (1 | 2)[];
}

/** What each `room_type` has, from 0 on. */
const LAYOUTS: readonly Layout[] = [
  { lights: 2, bedside: 1, climates: [1] },
  { lights: 2, bedside: 2, climates: [1] },
  { lights: 4, bedside: 2, climates: [1, 2] },
];
const UNKNOWN_LAYOUT: Layout = { lights: 2, bedside: 0, climates: [1] };

export interface HotelState {
  fireAlarm: boolean;
  cardPresent: boolean;
  lights: readonly HotelLight[];
  climates: readonly HotelClimate[];
}

export function readHotelState(data: PlainRecord): HotelState {
  const layout = LAYOUTS[readNumber(data['room_type']) ?? -1] ?? UNKNOWN_LAYOUT;
  return {
    fireAlarm: readFlag(data['fire_alarm']),
    cardPresent: readFlag(data['switch_card']),
    lights: Array.from({ length: layout.lights + layout.bedside }, (_, at) => {
      const key = `switch_ch${at + 1}`;
      const isBedside = at >= layout.lights;
      const number = isBedside ? at + 1 - layout.lights : at + 1;
      return { key, isBedside, number, active: readFlag(data[key]) };
    }),
    climates: layout.climates.map((index) => ({
      index,
      temperature: readNumber(data[`term${index}_temp`]),
      target: readNumber(data[`term${index}_dtemp`]),
      fan: readFlag(data[`term${index}_fan`]),
      heating: readFlag(data[`term${index}_mode`]),
    })),
  };
}

export const HOTEL_TARGET_MIN = 10;
export const HOTEL_TARGET_MAX = 35;

/** Whole degrees within the range, whatever is asked for. */
export function hotelTargetPatch(index: 1 | 2, target: number): PlainRecord {
  const degrees = Math.min(HOTEL_TARGET_MAX, Math.max(HOTEL_TARGET_MIN, Math.round(target)));
  return { [`term${index}_dtemp`]: degrees };
}
