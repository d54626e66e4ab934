import { createContext, useContext, useEffect, useEffectEvent } from 'react';
import type { ResourceId } from '../model/types';
import type { PanelOwner, PanelPolicy, PanelState } from './types';

/** Decides when a wall tablet falls asleep behind its clock. */
export interface PanelIdleController {
  /** `owner`: for whom the panel is awake or asleep; another session is another owner. */
  getSnapshot(): { readonly owner: string | null; readonly sleeping: boolean };
  subscribe(listener: () => void): () => void;
  /** Somebody touched the panel: it wakes, and the idle time starts anew. */
  interact(): void;
  /**
   * Keeps the panel awake until the returned function is called. With `giveWay` only for the usual idle
   * time: then that is called, and the panel sleeps as soon as the block has gone.
   */
  acquireBlock(reason?: string, giveWay?: () => void): () => void;
}

/** The administrator's operations. Only the panel edition has them. */
export interface PanelPolicyOperations {
  hasPIN: boolean | null;
  presetPIN: boolean;
  storageReady: boolean;
  /** The stored policy is no policy: the panel shows no home until another one is saved. */
  rulesUnreadable: boolean;
  /** False when the home could not be read. */
  reload(): Promise<boolean>;
  switchHome(homeID: ResourceId, owner?: PanelOwner): Promise<void>;
  save(
    policy: PanelPolicy,
    legacyKeys?: readonly string[],
    confirmedHomeID?: string | null,
  ): Promise<void>;
  /** Puts off the administrator's automatic lock. */
  activity(): void;
  lock(): void;
  verifyPIN(pin: string): Promise<{ ok: boolean; cooldownUntil?: number | null; stale?: boolean }>;
  changePIN(pin: string, confirmation: string): Promise<boolean>;
  protectedSubmit<T>(action: () => T | Promise<T>): Promise<T>;
}

/** Without the home itself, which changes with every report: `useShownHome` reads it. */
export type PanelPolicyContextValue = Omit<PanelState, 'family'> & Partial<PanelPolicyOperations>;

/** On a phone this default is all there is, and every rule that reads it allows everything. */
export const PanelPolicyContext = createContext<PanelPolicyContextValue>({
  enabled: false,
  adminUnlocked: false,
});

export const usePanelPolicy = () => useContext(PanelPolicyContext);

export const PanelIdleContext = createContext<PanelIdleController | null>(null);

/** Holds the panel awake while `active`. The reason is a label for whoever looks into a panel. */
export function usePanelIdleBlock(active: boolean, reason: string): void {
  const controller = useContext(PanelIdleContext);
  useEffect(
    () => (active && controller ? controller.acquireBlock(reason) : undefined),
    [active, controller, reason],
  );
}

/**
 * For what floats over everything, the clock of a sleeping panel included: left open, it closes when the
 * panel would fall asleep. Call what this returns at each touch there, which the panel does not feel.
 */
export function usePanelFloat(isOpen: boolean, close: () => void): () => void {
  const controller = useContext(PanelIdleContext);
  const giveWay = useEffectEvent(close);
  useEffect(
    () => (isOpen ? controller?.acquireBlock('dialog', () => giveWay()) : undefined),
    [isOpen, controller],
  );
  return () => controller?.interact();
}
