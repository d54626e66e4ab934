import type { ModbusDatapoint } from './datapoint';
import {
  type GatewayWidget,
  isFiniteNumber,
  isIntegerText,
  isOneOf,
  MODBUS_GATEWAY_QUALITY,
  MODBUS_GATEWAY_TRIGGER_WIDGETS,
} from './format';

export type GatewayControl =
  'readonly' | 'action' | 'toggle' | 'slider' | 'stepper' | 'dropdown' | 'buttons' | 'text';

/** Finer sliders cannot be set with a finger. */
const MOST_SLIDER_STEPS = 1000;

export const isTrigger = isOneOf(MODBUS_GATEWAY_TRIGGER_WIDGETS);
const isNumeric = (widget: GatewayWidget) => widget === 'number' || widget === 'gauge';

export interface SliderRange {
  minimum: number;
  maximum: number;
  step: number;
}

/** Null when the datapoint cannot be set by a slider. */
export function sliderRange(point: ModbusDatapoint): SliderRange | null {
  const { widget, value, minimum, maximum, step } = point;
  const isRange =
    isNumeric(widget) &&
    isFiniteNumber(value) &&
    isFiniteNumber(minimum) &&
    isFiniteNumber(maximum) &&
    step !== undefined;
  if (!isRange || maximum <= minimum || (maximum - minimum) / step > MOST_SLIDER_STEPS) return null;
  return { minimum, maximum, step };
}

/** What a datapoint gets when the gateway does not choose: the first that suits it. */
const AUTOMATIC = ['toggle', 'dropdown', 'slider', 'stepper', 'text'] as const;

export function resolveModbusGatewayControl(
  point: ModbusDatapoint | null | undefined,
): GatewayControl {
  if (!point?.commandable) return 'readonly';
  const { widget, value, options } = point;
  if (isTrigger(widget)) return 'action';
  const hasChoice = widget === 'select' && options.length > 0;
  const suits = {
    auto: false,
    readonly: false,
    toggle: widget === 'boolean',
    dropdown: hasChoice,
    buttons: widget === 'boolean' || hasChoice,
    slider: sliderRange(point) !== null,
    stepper: isNumeric(widget) && (value === null || isFiniteNumber(value) || isIntegerText(value)),
    text: widget === 'text',
  };
  const { control } = point.display;
  if (control !== 'auto' && suits[control]) return control;
  return AUTOMATIC.find((candidate) => suits[candidate]) ?? 'readonly';
}

export interface GatewaySituation {
  deviceOnline?: boolean;
  /** The gateway takes no commands: its setting "lock". */
  locked?: boolean;
  /** A command of this datapoint is under way. */
  pending?: boolean;
}

/** Whether a command may go out at this moment. */
export function canControlModbusGatewayPoint(
  point: ModbusDatapoint | null | undefined,
  { deviceOnline = true, locked = false, pending = false }: GatewaySituation = {},
): boolean {
  if (!point?.commandable || !point.configured) return false;
  const { widget, value, online, quality } = point;
  const hasValue =
    isTrigger(widget) ||
    (value !== null &&
      (widget !== 'boolean' || typeof value === 'boolean') &&
      (widget !== 'text' || typeof value === 'string'));
  const isCurrent = online && quality === MODBUS_GATEWAY_QUALITY.GOOD;
  return hasValue && isCurrent && deviceOnline && !locked && !pending;
}
