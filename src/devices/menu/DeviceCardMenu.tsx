import { useEffect, useState } from 'react';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { useStore } from '../../core/shapes/useStore';
import { useCanOpen } from '../../core/useCanOpen';
import { i18n } from '../../i18n/i18n';
import { AppActionSheet } from '../../ui/dialogs/AppActionSheet';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { cardMenuEntries } from './cardMenuEntries';
import { type CardMenu, deviceScreenOf } from './createCardMenu';

interface Props {
  menu: CardMenu;
  /** Of the device. */
  title: string;
}

/** What can be done with a device beside controlling it. */
export function DeviceCardMenu({ menu, title }: Props) {
  const { enabled: isPanel } = usePanelPolicy();
  const canOpen = useCanOpen();
  const { isOpen } = useStore(menu);
  const latest = useStore(menu.lifecycle);
  // On its way out the menu keeps what it showed.
  const [shown, setShown] = useState(latest);
  if (isOpen && shown !== latest) setShown(latest);
  useEffect(() => menu.start(), [menu]);

  const { status, data, messageKey } = shown;
  const entries = data ? cardMenuEntries(data, isPanel) : [];
  const failure = status === 'error' || status === 'permission' ? status : null;
  return (
    <AppActionSheet
      visible={isOpen}
      title={title}
      cancelLabel={i18n.t('public.cancel')}
      // An action goes on with what the menu has loaded.
      onClose={(reason) => reason?.action || menu.close()}
      actions={entries
        .filter(({ action }) => action === 'delete' || canOpen(deviceScreenOf(action)))
        .map(({ action, labelKey, reasonKey, destructive }) => ({
          label: i18n.t(labelKey),
          subtitle: reasonKey && i18n.t(reasonKey),
          disabled: reasonKey !== undefined,
          destructive,
          onPress: () => menu.choose(action),
        }))}
    >
      {data ? null : (
        <AppRequestState
          compact
          state={failure ?? 'loading'}
          message={messageKey && i18n.t(messageKey)}
          onRetry={failure ? () => menu.show() : undefined}
        />
      )}
    </AppActionSheet>
  );
}
