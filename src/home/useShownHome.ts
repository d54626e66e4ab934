import { useSelectedFamily } from '../core/family/useLiveHome';
import { sameID } from '../core/model/records';
import type { Family, ResourceId, Zone } from '../core/model/types';
import { usePanelPolicy } from '../core/panel/panelContexts';
import { scopedFamily } from '../core/panel/policy';

/** A part of the home on the screen. A wall panel shows only the rooms that its rules allow. */
export function useShownHome<T>(select: (family: Family | null) => T): T {
  const { enabled, config } = usePanelPolicy();
  return useSelectedFamily((family) => select(enabled ? scopedFamily(family, config) : family));
}

export const zoneOf = (family: Family | null, pk: ResourceId): Zone | undefined =>
  family?.zones.find((zone) => sameID(zone.pk, pk));
