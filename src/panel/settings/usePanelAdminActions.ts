import { useContext, useEffect, useState } from 'react';
import { signOut } from '../../admin/account/signOut';
import { PanelIdleContext } from '../../core/panel/panelContexts';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { useAuth } from '../../core/session/AuthContext';
import { useStore } from '../../core/shapes/useStore';
import { panelText } from '../../i18n/panelText';
import { showAlert } from '../../ui/dialogs/alerts';
import { createPanelAdminActions } from './panelAdminActions';
import { usePanel } from './usePanel';

/** `active`: whether the screen that asks is in front. */
export function usePanelAdminActions({ active = true }: { active?: boolean } = {}) {
  const panel = usePanel();
  const idle = useContext(PanelIdleContext);
  const auth = useAuth();
  // What this takes from the panel's provider and its idle controller outlives every screen.
  const [actions] = useState(() =>
    createPanelAdminActions({
      runtime: panelRuntime,
      protectedSubmit: (action) => panel.protectedSubmit(action),
      acquireBlock: (reason) => idle?.acquireBlock(reason) ?? (() => {}),
      ask: showAlert,
    }),
  );
  useEffect(() => (active ? actions.start() : undefined), [active, actions]);
  const { error, pending } = useStore(actions);
  const { run, confirm, clearError } = actions;

  return {
    error,
    pending,
    run,
    confirm,
    clearError,
    logout: () =>
      confirm({
        title: panelText('logout'),
        message: panelText('logoutConfirm'),
        destructive: true,
        onAccept() {
          panelRuntime.assertAdmin();
          return signOut(() => auth.logOut());
        },
      }),
  };
}
