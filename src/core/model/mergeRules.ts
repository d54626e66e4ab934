import type { DeviceKindName } from './deviceKinds';
import type { RegistrationReport } from './merge';
import type { Registration } from './types';

/**
 * Has the last word on what the live home holds of a device after news, for kinds whose state the
 * plain merge would spoil. `merged` is what that made of them. News of a replaced device never get here.
 */
export type MergeRule = (
  held: Registration,
  news: RegistrationReport,
  merged: Registration,
) => Registration;

const rules = new Map<DeviceKindName, MergeRule>();

/** Called once for each kind that has a rule, when the devices' table loads. */
export function registerMergeRule(kind: DeviceKindName, rule: MergeRule): void {
  rules.set(kind, rule);
}

export function mergeRuleOf(kind: DeviceKindName): MergeRule | undefined {
  return rules.get(kind);
}
