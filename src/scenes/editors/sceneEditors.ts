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
import { type ActionPlan } from './output/actionChoice';
import { ACTION_PLANS } from './output/actionPlans';
import { SoravelActionEdit } from './special/SoravelActionEdit';
import { DoorbellActionEdit, DoorbellConditionEdit } from './special/DoorbellEdit';
import type { ActionFormProps, ConditionFormProps } from './sceneForm';

/** The forms of one kind of device. A scene can do or wait for nothing where there is none. */
export interface SceneEditors {
  ActionEditor?: ComponentType<ActionFormProps>;
  ConditionEditor?: ComponentType<ConditionFormProps>;
  /** Its forms need more width than text does. */
  isWide?: true;
}

const planned = (plan: ActionPlan): SceneEditors => ({
  ActionEditor: plannedForm(plan),
  ConditionEditor: PropertyTriggerEdit,
});

const EDITORS: Readonly<Record<DeviceKindName, SceneEditors>> = {
  plug: planned(ACTION_PLANS.plug),
  switch1: planned(ACTION_PLANS.switch1),
  switch2: planned(ACTION_PLANS.switch2),
  switch3: planned(ACTION_PLANS.switch3),
  switch4: planned(ACTION_PLANS.switch4),
  cooler: planned(ACTION_PLANS.cooler),
  thermostat: planned(ACTION_PLANS.thermostat),
  curtain: planned(ACTION_PLANS.curtain),
  taviroPlug: planned(ACTION_PLANS.taviroPlug),
  rgbStrip: planned(ACTION_PLANS.rgbStrip),
  slm: planned(ACTION_PLANS.slm),
  irRemote: planned(ACTION_PLANS.irRemote),
  wcSwitch: planned(ACTION_PLANS.wcSwitch),
  singleDimmer: planned(ACTION_PLANS.singleDimmer),
  dualDimmer: planned(ACTION_PLANS.dualDimmer),
  bridge: {},
  svCurtain: planned(ACTION_PLANS.svCurtain),
  dvCurtain: planned(ACTION_PLANS.dvCurtain),
  ambrelCurtain: planned(ACTION_PLANS.ambrelCurtain),
  relayBox: planned(ACTION_PLANS.relayBox),
  shCurtain: planned(ACTION_PLANS.shCurtain),
  dhCurtain: planned(ACTION_PLANS.dhCurtain),
  rfRemote: { ActionEditor: plannedForm(ACTION_PLANS.rfRemote) },
  boiler: planned(ACTION_PLANS.boiler),
  wcCurtain: planned(ACTION_PLANS.wcCurtain),
  hotel: planned(ACTION_PLANS.hotel),
  dryer: planned(ACTION_PLANS.dryer),
  quenda: planned(ACTION_PLANS.quenda),
  soravel: { ActionEditor: SoravelActionEdit, isWide: true },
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
