import type { Family, FamilySummary } from '../model/types';

export const POLICY_VERSION = 2;

export const PANEL_FEATURES = Object.freeze([
  'devices',
  'scenes',
  'voice',
  'music',
  'cameras',
] as const);
export type PanelFeature = (typeof PANEL_FEATURES)[number];

export type Selection = 'all' | 'selected';

export interface HomeRules {
  roomMode: Selection;
  roomIDs: readonly string[];
  sceneMode: Selection;
  sceneIDs: readonly string[];
}

/** What a local administrator allows on a shared wall tablet. Ids are texts throughout. */
export interface PanelPolicy {
  version: typeof POLICY_VERSION;
  /** The one home that the panel shows and acts on. */
  homeID: string | null;
  /** What that home was called when it was read last: it may be lost while the panel is off. */
  homeName?: string;
  homeMode: Selection;
  homeIDs: readonly string[];
  /** A home without rules of its own allows all its rooms and scenes. */
  homeRules: Readonly<Record<string, HomeRules>>;
  features: Readonly<Record<PanelFeature, boolean>>;
}

/** The panel edition's live state. `enabled` stays false on a phone, where nothing here restricts. */
export interface PanelRuntimeSnapshot {
  enabled: boolean;
  /** How far the policy and the configured home are validated. */
  status: 'loading' | 'ready' | 'unavailable' | 'error';
  config: PanelPolicy | null;
  /** The configured home: the very record of the live home. */
  family: Family | null;
  /** Work captured under an older generation is stale. */
  sessionGeneration: number;
  policyGeneration: number;
  adminGeneration: number;
  adminUnlocked: boolean;
  foreground: boolean;
  sleeping: boolean;
  voiceEntitled: boolean;
  /** The configured home's scenes, as texts. */
  availableSceneIDs: readonly string[];
  accessibleHomes: readonly FamilySummary[];
  validating?: boolean;
  /** Absent counts as online. */
  network?: boolean;
  sceneError?: boolean;
  scenePermission?: boolean;
}

/** Who asked for a piece of panel work, and under which scope. */
export interface PanelOwner {
  readonly sessionGeneration: number;
  readonly policyGeneration: number;
  readonly adminGeneration?: number;
}

/** The panel's state as far as it is known; outside the panel edition only `enabled` is. */
export type PanelState = Pick<PanelRuntimeSnapshot, 'enabled'> & Partial<PanelRuntimeSnapshot>;
