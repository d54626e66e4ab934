import { type ReactNode, useEffect, useState } from 'react';
import { firmwareApi } from '../../core/api/endpoints/firmwareApi';
import { registrationApi } from '../../core/api/endpoints/registrationApi';
import { liveHome } from '../../core/family/liveHome';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { useFamilyOperations } from '../../core/selection/SelectedFamilyProvider';
import { sessionStore } from '../../core/session/sessionStore';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { i18n } from '../../i18n/i18n';
import { showAppMessage } from '../../ui/dialogs/flash';
import {
  interactionForeground,
  subscribeInteractionForeground,
} from '../interaction/screenInFront';
import { firmwarePolicy } from './firmwarePolicy';
import { createFirmwareFeed } from './policy/createFirmwareFeed';

/** Keeps the firmware policy running for everything inside. A wall panel has none. */
export function FirmwarePolicyProvider({ children }: { children: ReactNode }) {
  const { enabled: isPanel } = usePanelPolicy();
  return (
    <>
      {/* First, so that its effects run before those of the screens. */}
      {isPanel ? null : <FirmwareFeed />}
      {children}
    </>
  );
}

function FirmwareFeed() {
  const { refreshSelectedFamily } = useFamilyOperations();
  const [feed] = useState(() =>
    createFirmwareFeed({
      policy: firmwarePolicy,
      home: liveHome,
      socket: UserWebsocket.getInstance(),
      foreground: {
        getSnapshot: interactionForeground,
        subscribe: subscribeInteractionForeground,
      },
      session: sessionStore,
      requestDetail: registrationApi.getRegistration,
      requestMetadata: firmwareApi.checkFirmware,
      refreshHome: () => void refreshSelectedFamily(),
      onAmbiguous: () =>
        showAppMessage({ message: i18n.t('firmwarePolicy.ambiguous'), type: 'warning' }),
    }),
  );
  useEffect(() => feed.start(), [feed]);
  return null;
}
