import type { ComponentType } from 'react';
import {
  type DeviceKindName,
  type DeviceOfRegistration,
  deviceKindOf,
} from '../../core/model/deviceKinds';
import type { Registration } from '../../core/model/types';
import { sceneChannelsOf } from '../model/sceneTargets';
import { PropertyTriggerEdit } from './condition/PropertyTriggerEdit';
import { GatewayActionEdit } from './gateway/GatewayActionEdit';
import { GatewayConditionEdit } from './gateway/GatewayConditionEdit';
import { plannedForm } from './output/ActionEdit';
import { ACTION_PLANS, type ActionPlan } from './output/actionPlans';
import { HotelActionEdit } from './output/HotelActionEdit';
import { LightStripActionEdit } from './output/LightStripActionEdit';
import { RemoteButtonActionEdit } from './output/RemoteButtonActionEdit';
import { ToggleActionEdit } from './output/ToggleActionEdit';
import { CurtainGroupActionEdit } from './special/CurtainGroupActionEdit';
import { DoorbellActionEdit, DoorbellConditionEdit } from './special/DoorbellEdit';
import type { ActionFormProps, ConditionFormProps } from './sceneForm';

/** The forms of one kind of device. A scene can do or wait for nothing where there is none. */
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
const planned = (plan: ActionPlan): SceneEditors => ({
  ActionEditor: plannedForm(plan),
  ConditionEditor: PropertyTriggerEdit,
});
const room: SceneEditors = { ActionEditor: HotelActionEdit, ConditionEditor: PropertyTriggerEdit };

const EDITORS: Readonly<Record<DeviceKindName, SceneEditors>> = {
  plug: planned(ACTION_PLANS.plug),
  switch1: output,
  switch2: output,
  switch3: output,
  switch4: output,
  cooler: planned(ACTION_PLANS.cooler),
  thermostat: planned(ACTION_PLANS.thermostat),
  curtain: planned(ACTION_PLANS.curtain),
  taviroPlug: planned(ACTION_PLANS.taviroPlug),
  rgbStrip: { ActionEditor: LightStripActionEdit, ConditionEditor: PropertyTriggerEdit },
  slm: planned(ACTION_PLANS.slm),
  irRemote: { ActionEditor: RemoteButtonActionEdit, ConditionEditor: PropertyTriggerEdit },
  wcSwitch: output,
  singleDimmer: planned(ACTION_PLANS.singleDimmer),
  dualDimmer: planned(ACTION_PLANS.dualDimmer),
  bridge: {},
  svCurtain: planned(ACTION_PLANS.svCurtain),
  dvCurtain: planned(ACTION_PLANS.dvCurtain),
  ambrelCurtain: planned(ACTION_PLANS.ambrelCurtain),
  relayBox: output,
  shCurtain: planned(ACTION_PLANS.shCurtain),
  dhCurtain: planned(ACTION_PLANS.dhCurtain),
  rfRemote: { ActionEditor: RemoteButtonActionEdit },
  boiler: planned(ACTION_PLANS.boiler),
  wcCurtain: planned(ACTION_PLANS.wcCurtain),
  hotel: room,
  dryer: planned(ACTION_PLANS.dryer),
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

export const isSceneActionCapable = (registration: Registration): boolean =>
  !!sceneEditorsOf(registration).ActionEditor && sceneChannelsOf(registration).length > 0;

export const isSceneConditionCapable = (registration: Registration): boolean =>
  !!sceneEditorsOf(registration).ConditionEditor && sceneChannelsOf(registration).length > 0;
