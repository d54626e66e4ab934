import { useEffect, useRef, useState } from 'react';
import {
  type PanelPolicyOperations,
  usePanelIdleBlock,
  usePanelPolicy,
} from '../../core/panel/panelContexts';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { restartApp } from '../../core/restartApp';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppAlert1B, showAlert } from '../../ui/dialogs/alerts';
import { createManualRestart } from './manualRestart';

/** For the administrator of a wall panel, while unlocked. */
export function RestartButton() {
  const { enabled, adminUnlocked, protectedSubmit } = usePanelPolicy();
  if (!enabled || !adminUnlocked || !protectedSubmit) return null;
  return <UnlockedButton protectedSubmit={protectedSubmit} />;
}

function UnlockedButton({ protectedSubmit }: Pick<PanelPolicyOperations, 'protectedSubmit'>) {
  const [restart] = useState(createManualRestart);
  const withdraw = useRef(() => {});
  const busy = useStore(restart);
  useEffect(() => {
    const close = restart.open();
    return () => {
      close();
      // A question that nobody may answer any more would keep the panel awake all night.
      withdraw.current();
    };
  }, [restart]);
  usePanelIdleBlock(busy, 'restart');
  return (
    <AppIconButton
      type="FontAwesome"
      name="refresh"
      size={20}
      accessibilityLabel={i18n.t('home.restartApp')}
      accessibilityHint={i18n.t('home.restartConfirm')}
      busy={busy}
      onPress={() =>
        void restart.run({
          confirm: () => askToRestart((close) => (withdraw.current = close)),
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

function askToRestart(onShown: (withdraw: () => void) => void): Promise<boolean> {
  return new Promise((resolve) =>
    onShown(
      showAlert(i18n.t('home.restartApp'), i18n.t('home.restartConfirm'), [
        { text: i18n.t('public.cancel'), style: 'cancel', onPress: () => resolve(false) },
        { text: i18n.t('home.restartApp'), onPress: () => resolve(true) },
      ]),
    ),
  );
}
