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

const PLANNED: Readonly<Record<string, SceneEditors>> = Object.fromEntries(
  Object.entries(ACTION_PLANS).map(([name, plan]) => [name, planned(plan)]),
);

/** Every kind that has no plan, and those that have more or less than their plan. */
const OWN: Readonly<Record<Exclude<DeviceKindName, keyof typeof ACTION_PLANS>, SceneEditors>> &
  Partial<Record<DeviceKindName, SceneEditors>> = {
  bridge: {},
  // It reports nothing that a scene could wait for.
  rfRemote: { ActionEditor: plannedForm(ACTION_PLANS.rfRemote) },
  soravel: { ActionEditor: SoravelActionEdit, isWide: true },
  doorbell: { ActionEditor: DoorbellActionEdit, ConditionEditor: DoorbellConditionEdit },
  modbus: {
    ActionEditor: GatewayActionEdit,
    ConditionEditor: GatewayConditionEdit,
    isWide: true,
  },
  unknown: {},
};

export function sceneEditorsOf(registration: DeviceOfRegistration | null): SceneEditors {
  const { name } = deviceKindOf(registration);
  return OWN[name] ?? PLANNED[name] ?? {};
}

export const isSceneActionCapable = (registration: Registration): boolean =>
  !!sceneEditorsOf(registration).ActionEditor && sceneChannelsOf(registration).length > 0;

export const isSceneConditionCapable = (registration: Registration): boolean =>
  !!sceneEditorsOf(registration).ConditionEditor && sceneChannelsOf(registration).length > 0;
