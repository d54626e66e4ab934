import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { registrationApi } from '../../../core/api/endpoints/registrationApi';
import { liveHome } from '../../../core/family/liveHome';
import { useDevice, useDeviceAccess } from '../../../core/family/useLiveHome';
import { deviceKindOf } from '../../../core/model/deviceKinds';
import type { Registration, ResourceId } from '../../../core/model/types';
import { panelRuntime } from '../../../core/panel/panelRuntime';
import { useStore } from '../../../core/shapes/useStore';
import { UserWebsocket } from '../../../core/socket/userWebsocket';
import { useUserWebSocketState } from '../../../core/socket/useUserWebSocketState';
import { DeviceFirmwareNotice } from '../../../devices/firmware/DeviceFirmwareNotice';
import { firmwarePolicy } from '../../../devices/firmware/firmwarePolicy';
import { useFirmware } from '../../../devices/firmware/useFirmware';
import { DeviceProvider } from '../../../devices/host/DeviceContext';
import { useInteractionOwnerActive } from '../../../devices/interaction/useInteractionOwner';
import { deviceMenuPermission } from '../../../devices/menu/deviceMenuPermission';
import { i18n } from '../../../i18n/i18n';
import { textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppButton } from '../../../ui/buttons/AppButton';
import { AppRequestState } from '../../../ui/state/AppRequestState';
import { PageColumn } from '../../../ui/surface/PageColumn';
import { AppText } from '../../../ui/text/AppText';
import { areSettingsComplete } from './settingsChange';
import {
  createDeviceSettings,
  type DeviceSettingsController,
  type DeviceSettingsState,
} from './createDeviceSettings';
import { feedbackOf } from './feedback';
import { SettingRows } from './SettingRows';

/** The settings that a device keeps itself. What it last reported is shown, never what was asked for. */
export function DeviceSettings({ pk }: { pk: ResourceId }) {
  const registration = useDevice(pk);
  const { controller, state } = useDeviceSettings(pk);
  if (!registration) return null;
  return (
    <DeviceProvider value={pk}>
      <SettingsBody {...{ registration, controller, state }} />
    </DeviceProvider>
  );
}

function useDeviceSettings(pk: ResourceId) {
  const [controller] = useState(() => {
    const socket = UserWebsocket.getInstance();
    return createDeviceSettings({
      pk,
      home: liveHome,
      requestDetail: registrationApi.getRegistration,
      send: (message, options) =>
        socket.send(message, { ...options, panelOwner: panelRuntime.capture() }),
      connection: {
        isOpen: () => socket.is_connected(),
        subscribe: socket.subscribeConnection,
      },
      firmware: firmwarePolicy,
    });
  });
  const isActive = useInteractionOwnerActive();
  useEffect(() => {
    if (!isActive) return undefined;
    void controller.refresh();
    return controller.stop;
  }, [controller, isActive]);
  return { controller, state: useStore(controller) };
}

interface BodyProps {
  registration: Registration;
  controller: DeviceSettingsController;
  state: DeviceSettingsState;
}

function SettingsBody({ registration, controller, state }: BodyProps) {
  const styles = useThemedStyles(makeStyles);
  const { status, pending, result } = state;
  const access = useDeviceAccess(registration.pk);
  const { connected: isConnected } = useUserWebSocketState();
  const isBlocked = useFirmware(registration.pk, ({ required }) => required);
  const verdict = deviceMenuPermission(registration, access, 'settings');
  const isComplete = areSettingsComplete(registration);
  const feedback = feedbackOf(deviceKindOf(registration).name === 'modbus');

  const isForbidden = status === 'ready' && !verdict.ok && verdict.reason === 'permission';
  if (status === 'permission' || isForbidden) return <AppRequestState state="permission" />;

  const isReady = status === 'ready';
  const isOpen = isReady && verdict.ok && isConnected && isComplete && !isBlocked && !pending;
  const obstacle =
    !isReady || (verdict.ok && isConnected)
      ? null
      : verdict.ok
        ? feedback('connection')
        : i18n.t(verdict.messageKey);
  const progress = pending && (pending.phase === 'checking' ? 'checking' : 'waiting');
  return (
    <PageColumn>
      <DeviceFirmwareNotice variant="modal" />
      <AppText style={styles.text}>{feedback('intro')}</AppText>
      {status === 'loading' ? <AppRequestState compact state="loading" /> : null}
      {status === 'error' ? (
        <AppRequestState
          compact
          state="error"
          message={feedback(result === 'timeout' ? 'timeout' : 'readError')}
          retryLabel={feedback('refresh')}
          onRetry={() => void controller.refresh()}
        />
      ) : null}
      {status === 'loading' ? null : (
        <>
          {obstacle ? <AppText style={styles.danger}>{obstacle}</AppText> : null}
          {isComplete ? null : <AppText style={styles.danger}>{feedback('incomplete')}</AppText>}
          <SettingRows
            registration={registration}
            change={controller.change}
            disabled={!isOpen}
            pending={pending?.field ?? null}
            feedback={feedback}
          />
          <AppText role="status" aria-live="polite" style={styles.text}>
            {feedback(progress ?? result ?? 'reported')}
          </AppText>
          {isReady ? (
            <AppButton
              title={feedback('refresh')}
              disabled={pending !== null}
              onPress={() => void controller.refresh()}
            />
          ) : null}
        </>
      )}
    </PageColumn>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    text: { fontSize: textSize.small, color: theme.textSecondary, textAlign: 'center' },
    danger: { fontSize: textSize.small, color: theme.danger, textAlign: 'center' },
  });
