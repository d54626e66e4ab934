import { localizeDigits, localizeReading } from '../../../../i18n/digits';
import { i18n, type PlainTextKey } from '../../../../i18n/i18n';
import { readableOn } from '../../../../theme/color';
import type { Theme, Tone } from '../../../../theme/palettes';
import {
  formatPickerDate,
  formatPickerTime,
  localDate,
} from '../../../../ui/datetime/dateTimeValues';
import type { IconName } from '../../../../ui/text/AppIcon';
import {
  modbusGatewayIconName,
  modbusGatewaySemanticColor,
  modbusGatewaySemanticIcon,
  modbusGatewayThresholdColor,
} from '../model/appearance';
import { type GatewaySituation, isTrigger } from '../model/control';
import type { DatapointOption, DatapointValue, ModbusDatapoint } from '../model/datapoint';
import {
  type GatewayQuality,
  isFiniteNumber,
  isIntegerText,
  MODBUS_GATEWAY_QUALITY,
} from '../model/format';
import { findModbusGatewayOption } from '../model/points';

const { GOOD, STALE, ERROR, UNAVAILABLE } = MODBUS_GATEWAY_QUALITY;

/** Whether the reported value still says something. */
export const isValueShown = ({ value, quality }: ModbusDatapoint) =>
  value !== null && (quality === GOOD || quality === STALE);

export interface Visual {
  icon: IconName;
  color: string;
}

/** What every control of a datapoint gets. */
export interface ControlProps {
  point: ModbusDatapoint;
  visual: Visual;
  disabled: boolean;
  /** Called without a value for datapoints that are only set off, such as a reset. */
  execute: (value?: DatapointValue) => void;
}

/** The gateway chooses icon and colour, by the value, the option or the datapoint. */
export function visualOf(point: ModbusDatapoint, theme: Readonly<Theme>): Visual {
  const { value, semantic, icon } = point;
  // Red is for an alarm that is on, whatever the gateway chose.
  if (semantic === 'alarm' && !isValueShown(point)) {
    return { icon: 'help-circle-outline', color: theme.textSecondary };
  }
  if (semantic === 'alarm' && value === false) {
    return { icon: 'check-circle-outline', color: theme.successText };
  }
  const option = findModbusGatewayOption(point, value);
  const usual = modbusGatewaySemanticColor(semantic, theme.accent);
  const color = option?.color || modbusGatewayThresholdColor(point, value, usual);
  return {
    icon: modbusGatewayIconName(option?.icon || icon, modbusGatewaySemanticIcon(semantic)),
    color: readableOn(theme.background, color, theme.accent),
  };
}

/** An option may have its own look; what cannot be seen gives way to that of its tile. */
export function optionVisual(
  { icon, color }: Pick<DatapointOption, 'icon' | 'color'>,
  tile: Visual,
  theme: Readonly<Theme>,
): Visual {
  return {
    icon: modbusGatewayIconName(icon, tile.icon),
    color: readableOn(theme.surface, color || tile.color, tile.color),
  };
}

export function booleanLabel({ semantic }: Pick<ModbusDatapoint, 'semantic'>, on: boolean): string {
  if (semantic === 'alarm') {
    return i18n.t(on ? 'modbusGateway.alarmActive' : 'modbusGateway.alarmClear');
  }
  return i18n.t(on ? 'public.on' : 'public.off');
}

export function formatValue(
  point: ModbusDatapoint,
  value: DatapointValue | null,
  option: DatapointOption | null,
): string {
  if (option) return option.label;
  if (value === null) return '—';
  if (typeof value === 'boolean') return booleanLabel(point, value);
  if (isFiniteNumber(value)) return localizeReading(value, point.decimals);
  return isIntegerText(value) ? localizeDigits(value) : value;
}

/** A value as people type it: without separators, in the digits of the language. */
export function draftOf(
  { widget }: Pick<ModbusDatapoint, 'widget'>,
  value: DatapointValue | null,
): string {
  const text = String(value ?? '');
  if (widget === 'text' || i18n.locale !== 'fa') return text;
  return localizeDigits(text).replace('.', '٫');
}

/** The day and the minute, in the calendar of the language. */
export function formatTimestamp(seconds: number): string {
  const time = new Date(seconds * 1000);
  const clock = `${String(time.getHours()).padStart(2, '0')}:${String(time.getMinutes()).padStart(2, '0')}`;
  return `${formatPickerDate(localDate(time), i18n.locale)} ${formatPickerTime(clock, i18n.locale)}`;
}

interface QualityLook {
  icon: IconName;
  tone: Tone;
  textKey: PlainTextKey;
}

export const QUALITY_LOOKS: Readonly<Record<GatewayQuality, QualityLook>> = {
  [GOOD]: {
    icon: 'check-circle-outline',
    tone: 'success',
    textKey: 'modbusGateway.quality_good',
  },
  [STALE]: {
    icon: 'clock-alert-outline',
    tone: 'warning',
    textKey: 'modbusGateway.quality_stale',
  },
  [ERROR]: {
    icon: 'alert-circle-outline',
    tone: 'danger',
    textKey: 'modbusGateway.quality_error',
  },
  [UNAVAILABLE]: {
    icon: 'help-circle-outline',
    tone: 'textSecondary',
    textKey: 'modbusGateway.quality_unavailable',
  },
};

export interface TileSituation extends Required<Omit<GatewaySituation, 'pending'>> {
  /** Connected, and all datapoints of the gateway are known. */
  transportReady: boolean;
  /** Why the person cannot command the gateway at all. */
  barrier: PlainTextKey | null;
}

/** The first reason why a datapoint that takes commands takes none now. */
export function disabledReasonKey(
  { online, value, widget, quality }: ModbusDatapoint,
  { barrier, transportReady, deviceOnline, locked }: TileSituation,
): PlainTextKey {
  if (barrier) return barrier;
  if (!transportReady) return 'modbusGateway.disabledTransport';
  if (!deviceOnline) return 'modbusGateway.disabledDeviceOffline';
  if (locked) return 'modbusGateway.disabledLocked';
  if (!online) return 'modbusGateway.disabledOffline';
  if (value === null && !isTrigger(widget)) return 'modbusGateway.disabledUnavailable';
  if (quality !== GOOD) return 'modbusGateway.disabledQuality';
  return 'modbusGateway.disabledReadOnly';
}
