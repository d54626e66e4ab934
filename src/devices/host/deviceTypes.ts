import type { ComponentType } from 'react';
import type { Registration } from '../../core/model/types';
import { deviceType } from '../commands/deviceCommandBuilder';
import { PlugTaviroDevice } from '../types/PlugTaviroDevice';
import { SimpleToggleDevice } from '../types/SimpleToggleDevice';
import { conventionalRules, type LiveRules } from './liveRules';
import { NotSupportedDevice } from './NotSupportedDevice';

/** What the widget of a device receives. */
export interface DeviceWidgetProps {
  /** As the card shows it: the source of names and labels. */
  registration: Registration;
  /** The live copy with its access context: the source of state and rights. */
  reg: Registration;
  /** Draw the marker of the floor plan instead of the card. */
  float: boolean;
  onLongPress?: () => void;
  /** Absent where the device has no menu. */
  onMorePress?: () => void;
  loadingMore?: boolean;
}

export interface DeviceType {
  Widget: ComponentType<DeviceWidgetProps>;
  /** Only for types whose live state needs more care than the usual merge. */
  rules?: LiveRules;
}

const toggle: DeviceType = { Widget: SimpleToggleDevice };

/** One row for each `ui_type`. */
const TYPES: Readonly<Record<number, DeviceType>> = {
  0: toggle,
  1: toggle,
  2: toggle,
  3: toggle,
  4: toggle,
  8: { Widget: PlugTaviroDevice },
  12: toggle,
  19: toggle,
};

const UNKNOWN: DeviceType = { Widget: NotSupportedDevice };

export function deviceTypeOf(registration: Registration): Required<DeviceType> {
  return { rules: conventionalRules, ...(TYPES[deviceType(registration)] ?? UNKNOWN) };
}
