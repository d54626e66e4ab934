import { useEffect, useState } from 'react';
import { usePanelIdleBlock, usePanelPolicy } from '../../core/panel/panelContexts';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { restartApp } from '../../core/session/restartApp';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppAlert1B, showAlert } from '../../ui/dialogs/alerts';
import { createManualRestart } from './manualRestart';

/** For the administrator of a wall panel, while unlocked. */
export function RestartButton() {
  const { enabled, adminUnlocked, protectedSubmit } = usePanelPolicy();
  const [restart] = useState(createManualRestart);
  const busy = useStore(restart);
  useEffect(() => restart.open(), [restart]);
  usePanelIdleBlock(busy, 'restart');
  if (!enabled || !adminUnlocked || !protectedSubmit) return null;
  return (
    <AppIconButton
      type="FontAwesome"
      name="refresh"
      size={20}
      accessibilityLabel={i18n.t('home.restartApp')}
      accessibilityHint={i18n.t('home.restartConfirm')}
      accessibilityState={{ busy }}
      disabled={busy}
      onPress={() =>
        void restart.run({
          confirm: askToRestart,
          async restart() {
            // The administrator may have been locked out while the question stood.
            panelRuntime.assertAdmin();
            await protectedSubmit(() => restartApp('panel-manual'));
          },
          onFailure: () => AppAlert1B(i18n.t('home.restartApp'), i18n.t('home.restartFailed')),
        })
      }
    />
  );
}

function askToRestart(): Promise<boolean> {
  return new Promise((resolve) =>
    showAlert(i18n.t('home.restartApp'), i18n.t('home.restartConfirm'), [
      { text: i18n.t('public.cancel'), style: 'cancel', onPress: () => resolve(false) },
      { text: i18n.t('home.restartApp'), onPress: () => resolve(true) },
    ]),
  );
}
