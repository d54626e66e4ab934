import { idText, isPlainRecord, sameID } from '../model/records';
import type { Family } from '../model/types';
import { type RouteName, routes } from '../routes';
import {
  type HomeRules,
  PANEL_FEATURES,
  POLICY_VERSION,
  type PanelFeature,
  type PanelPolicy,
  type PanelState,
  type Selection,
} from './types';

export interface PanelRefusal {
  ok: false;
  type: 'PolicyDenied';
  problem: 'PANEL_POLICY_DENIED';
  code: 'PANEL_POLICY_DENIED';
  /** Which rule refused. */
  reason: string;
  status: null;
  data: null;
}

export function policyDenied(reason = 'scope'): PanelRefusal {
  return {
    ok: false,
    type: 'PolicyDenied',
    problem: 'PANEL_POLICY_DENIED',
    code: 'PANEL_POLICY_DENIED',
    reason,
    status: null,
    data: null,
  };
}

export const id = idText;

export function defaultHomeRules(): HomeRules {
  return { roomMode: 'all', roomIDs: [], sceneMode: 'all', sceneIDs: [] };
}

export function defaultPolicy(homeID: string | null = null): PanelPolicy {
  return {
    version: POLICY_VERSION,
    homeID,
    homeMode: 'all',
    homeIDs: [],
    homeRules: {},
    features: { devices: true, scenes: true, voice: true, music: true, cameras: true },
  };
}

const isID = (value: unknown): value is string =>
  typeof value === 'string' && /^[\w-]+$/.test(value);
const isIDList = (value: unknown): value is string[] => Array.isArray(value) && value.every(isID);
const isSelection = (value: unknown): value is Selection => value === 'all' || value === 'selected';

function isHomeRules(value: unknown): value is HomeRules {
  return (
    isPlainRecord(value) &&
    isSelection(value['roomMode']) &&
    isIDList(value['roomIDs']) &&
    isSelection(value['sceneMode']) &&
    isIDList(value['sceneIDs'])
  );
}

export function validPolicy(policy: unknown): policy is PanelPolicy {
  if (!isPlainRecord(policy) || policy['version'] !== POLICY_VERSION) return false;
  const { homeID, homeMode, homeIDs, homeRules, features } = policy;
  return (
    (homeID === null || isID(homeID)) &&
    isSelection(homeMode) &&
    isIDList(homeIDs) &&
    isPlainRecord(homeRules) &&
    Object.entries(homeRules).every(([home, rules]) => isID(home) && isHomeRules(rules)) &&
    isPlainRecord(features) &&
    PANEL_FEATURES.every((feature) => typeof features[feature] === 'boolean')
  );
}

/** The first form of the policy: one home, with its limits beside it. */
interface FirstPolicy {
  version: 1;
  homeID: string;
  roomMode: Selection;
  roomIDs: string[];
  sceneIDs: string[];
  voiceEnabled: boolean;
}

function isFirstPolicy(policy: unknown): policy is FirstPolicy {
  return (
    isPlainRecord(policy) &&
    policy['version'] === 1 &&
    isID(policy['homeID']) &&
    isSelection(policy['roomMode']) &&
    isIDList(policy['roomIDs']) &&
    (policy['roomMode'] === 'all' || policy['roomIDs'].length > 0) &&
    isIDList(policy['sceneIDs']) &&
    typeof policy['voiceEnabled'] === 'boolean'
  );
}

/** Throws "PANEL_STORAGE" for a stored value that is no policy of any version. */
export function migratePolicy(stored: unknown): PanelPolicy {
  if (stored === null || stored === undefined) return defaultPolicy();
  if (validPolicy(stored)) return stored;
  if (isFirstPolicy(stored)) return carryLimitsOver(stored);
  throw new Error('PANEL_STORAGE');
}

function carryLimitsOver(first: FirstPolicy): PanelPolicy {
  const { homeID, roomMode, roomIDs, sceneIDs, voiceEnabled } = first;
  const fresh = defaultPolicy(homeID);
  return {
    ...fresh,
    homeMode: 'selected',
    homeIDs: [homeID],
    homeRules: { [homeID]: { roomMode, roomIDs, sceneMode: 'selected', sceneIDs } },
    features: { ...fresh.features, voice: voiceEnabled },
  };
}

export function rulesForHome(policy: PanelPolicy, homeID: unknown = policy.homeID): HomeRules {
  const home = id(homeID) ?? '';
  const rules = Object.hasOwn(policy.homeRules, home) ? policy.homeRules[home] : undefined;
  return rules ?? defaultHomeRules();
}

export function featureAllowed(policy: unknown, feature: PanelFeature): boolean {
  return validPolicy(policy) && policy.features[feature];
}

export function homeAllowed(policy: unknown, homeID: unknown): policy is PanelPolicy {
  const home = id(homeID);
  if (!validPolicy(policy) || !isID(home)) return false;
  return policy.homeMode === 'all' || policy.homeIDs.includes(home);
}

export function sceneAllowed(policy: unknown, scene: unknown, homeID?: unknown): boolean {
  if (!validPolicy(policy)) return false;
  const home = homeID ?? policy.homeID;
  if (!homeAllowed(policy, home) || !policy.features.scenes) return false;
  const rules = rulesForHome(policy, home);
  return rules.sceneMode === 'all' || rules.sceneIDs.includes(id(scene) ?? '');
}

/** The configured home, cut to the rooms that its rules allow. */
export function scopedFamily(family: Family | null | undefined, policy: unknown): Family | null {
  if (!family || !homeAllowed(policy, family.pk) || id(family.pk) !== policy.homeID) return null;
  const { roomMode, roomIDs } = rulesForHome(policy);
  const zones = family.zones.filter(
    (zone) => roomMode === 'all' || roomIDs.includes(id(zone.pk) ?? ''),
  );
  return { ...family, zones };
}

export function voiceEntitled(company: { asr_access?: unknown } | null | undefined): boolean {
  return company?.asr_access === true || company?.asr_access === 'true';
}

/** The panel's screens, with the feature that each needs. */
const ROUTE_FEATURES: Partial<Record<RouteName, PanelFeature | null>> = {
  [routes.TABS]: null,
  [routes.HOME]: null,
  [routes.SCENES]: 'scenes',
  [routes.ACCOUNT]: null,
  [routes.MUSIC]: 'music',
  [routes.CAMERA]: 'cameras',
  [routes.ZONE_DETAIL]: 'devices',
  [routes.REGISTRATION_ABOUT]: 'devices',
  [routes.CAMERA_EDIT]: 'cameras',
};

export const panelRoutes: ReadonlySet<string> = new Set(Object.keys(ROUTE_FEATURES));

export function mayUseRoute(state: PanelState, route: RouteName): boolean {
  if (!state.enabled) return true;
  const feature = ROUTE_FEATURES[route];
  if (state.status !== 'ready' || feature === undefined) return false;
  if (feature && !featureAllowed(state.config, feature)) return false;
  return route !== routes.CAMERA_EDIT || administratorPresent(state);
}

function administratorPresent(state: PanelState): boolean {
  return !!state.adminUnlocked && !!state.foreground && !state.sleeping && !state.validating;
}

export function homeAccessible(state: PanelState, homeID: unknown): boolean {
  return !!state.accessibleHomes?.some((home) => sameID(home.pk, homeID));
}
