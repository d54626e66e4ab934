import type { ComponentType } from 'react';
import {
  type DeviceKindName,
  type DeviceOfRegistration,
  deviceKindOf,
} from '../../core/model/deviceKinds';
import { PropertyTriggerEdit } from './condition/PropertyTriggerEdit';
import { GatewayActionEdit } from './gateway/GatewayActionEdit';
import { GatewayConditionEdit } from './gateway/GatewayConditionEdit';
import { ActionEdit } from './output/ActionEdit';
import { HotelActionEdit } from './output/HotelActionEdit';
import { LightStripActionEdit } from './output/LightStripActionEdit';
import { RemoteButtonActionEdit } from './output/RemoteButtonActionEdit';
import { ToggleActionEdit } from './output/ToggleActionEdit';
import { CurtainGroupActionEdit } from './special/CurtainGroupActionEdit';
import { DoorbellActionEdit, DoorbellConditionEdit } from './special/DoorbellEdit';
import type { ActionFormProps, ConditionFormProps } from './sceneForm';

/** The forms of one kind of device. A kind without one is said to have none. */
export interface SceneEditors {
  ActionEditor?: ComponentType<ActionFormProps>;
  ConditionEditor?: ComponentType<ConditionFormProps>;
  /** Its forms need more width than text does. */
  isWide?: true;
}

const output: SceneEditors = {
  ActionEditor: ToggleActionEdit,
  ConditionEditor: PropertyTriggerEdit,
};
const planned: SceneEditors = { ActionEditor: ActionEdit, ConditionEditor: PropertyTriggerEdit };
const room: SceneEditors = { ActionEditor: HotelActionEdit, ConditionEditor: PropertyTriggerEdit };

const EDITORS: Readonly<Record<DeviceKindName, SceneEditors>> = {
  plug: planned,
  switch1: output,
  switch2: output,
  switch3: output,
  switch4: output,
  cooler: planned,
  thermostat: planned,
  curtain: planned,
  taviroPlug: planned,
  rgbStrip: { ActionEditor: LightStripActionEdit, ConditionEditor: PropertyTriggerEdit },
  slm: planned,
  irRemote: { ActionEditor: RemoteButtonActionEdit, ConditionEditor: PropertyTriggerEdit },
  wcSwitch: output,
  singleDimmer: planned,
  dualDimmer: planned,
  bridge: {},
  svCurtain: planned,
  dvCurtain: planned,
  ambrelCurtain: planned,
  relayBox: output,
  shCurtain: planned,
  dhCurtain: planned,
  rfRemote: { ActionEditor: RemoteButtonActionEdit },
  boiler: planned,
  wcCurtain: planned,
  hotel: room,
  dryer: planned,
  quenda: room,
  soravel: { ActionEditor: CurtainGroupActionEdit, isWide: true },
  doorbell: { ActionEditor: DoorbellActionEdit, ConditionEditor: DoorbellConditionEdit },
  modbus: {
    ActionEditor: GatewayActionEdit,
    ConditionEditor: GatewayConditionEdit,
    isWide: true,
  },
  unknown: {},
};

export const sceneEditorsOf = (registration: DeviceOfRegistration | null): SceneEditors =>
  EDITORS[deviceKindOf(registration).name];
