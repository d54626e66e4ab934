import type { ComponentType } from 'react';
import type { Registration } from '../../core/model/types';
import { deviceType } from '../commands/deviceCommandBuilder';
import { PlugTaviroDevice } from '../types/PlugTaviroDevice';
import { SimpleToggleDevice } from '../types/SimpleToggleDevice';
import type { DeviceWidgetProps } from './deviceWidgetProps';
import { conventionalRules, type LiveRules } from './liveRules';
import { NotSupportedDevice } from './NotSupportedDevice';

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
