import type { ComponentType } from 'react';
import {
  type DeviceKindName,
  type DeviceOfRegistration,
  deviceKindOf,
} from '../../core/model/deviceKinds';
import { PropertyTriggerEdit } from './condition/PropertyTriggerEdit';
import { ToggleActionEdit } from './output/ToggleActionEdit';
import type { ActionFormProps, ConditionFormProps } from './sceneForm';

/** The forms of one kind of device. A kind without one is said to have none. */
export interface SceneEditors {
  ActionEditor?: ComponentType<ActionFormProps>;
  ConditionEditor?: ComponentType<ConditionFormProps>;
  /** Its forms tell by themselves which device they are about. */
  isSelfContained?: true;
  /** Its forms need more width than text does. */
  isWide?: true;
}

const output: SceneEditors = {
  ActionEditor: ToggleActionEdit,
  ConditionEditor: PropertyTriggerEdit,
};
const watched: SceneEditors = { ConditionEditor: PropertyTriggerEdit };

const EDITORS: Readonly<Record<DeviceKindName, SceneEditors>> = {
  plug: watched,
  switch1: output,
  switch2: output,
  switch3: output,
  switch4: output,
  cooler: watched,
  thermostat: watched,
  curtain: watched,
  meteringPlug: watched,
  lightStrip: watched,
  soundMonitor: watched,
  infraredRemote: watched,
  bathroomSwitch: output,
  dimmer: watched,
  doubleDimmer: watched,
  bridge: {},
  verticalCurtain: watched,
  doubleVerticalCurtain: watched,
  mixedCurtain: watched,
  relayBox: output,
  horizontalCurtain: watched,
  doubleHorizontalCurtain: watched,
  radioRemote: {},
  boiler: watched,
  bathroomCurtain: watched,
  hotelRoom: watched,
  dryer: watched,
  hotelRoomWithTea: watched,
  curtainGroup: {},
  doorbell: {},
  gateway: {},
  unknown: {},
};

export const sceneEditorsOf = (registration: DeviceOfRegistration | null): SceneEditors =>
  EDITORS[deviceKindOf(registration).name];
