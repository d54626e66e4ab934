import { idText } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import { panelText, type PanelTextKey } from '../../../i18n/panelText';

interface Named {
  readonly pk: ResourceId;
  readonly name: string;
}

export interface Choice {
  id: string;
  label: string;
  isChosen: boolean;
}

/**
 * What can be chosen, then what was chosen once and is gone: the administrator sees it, and can take
 * it away. Before `known` is read nothing counts as gone.
 */
export function choicesOf(
  known: readonly Named[] | undefined,
  chosen: readonly string[],
  missing: PanelTextKey,
): Choice[] {
  if (!known) return [];
  const present = known.map(({ pk, name }) => ({ id: idText(pk) ?? '', label: name }));
  const gone = chosen.filter((id) => !present.some((entry) => entry.id === id));
  return [
    ...present.map((entry) => ({ ...entry, isChosen: chosen.includes(entry.id) })),
    ...gone.map((id) => ({ id, label: `${panelText(missing)} (${id})`, isChosen: true })),
  ];
}
