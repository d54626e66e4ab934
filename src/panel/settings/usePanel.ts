import {
  type PanelPolicyContextValue,
  type PanelPolicyOperations,
  usePanelPolicy,
} from '../../core/panel/panelContexts';
import type { PanelRuntimeSnapshot } from '../../core/panel/types';

type Panel = Omit<PanelRuntimeSnapshot, 'family'> & PanelPolicyOperations;

const isPanel = (value: PanelPolicyContextValue): value is Panel =>
  value.protectedSubmit !== undefined;

/** For the panel's own screens, which exist only inside its policy provider. */
export function usePanel(): Panel {
  const value = usePanelPolicy();
  if (!isPanel(value)) throw new Error('Only a wall panel has this');
  return value;
}
