import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { registrationApi } from '../../../core/api/endpoints/registrationApi';
import { useDevice, useDeviceAccess } from '../../../core/family/useLiveHome';
import { deviceKindOf } from '../../../core/model/deviceKinds';
import { registrationSettingsSpec } from '../../../core/model/settings';
import type { Registration, ResourceId } from '../../../core/model/types';
import { useStore } from '../../../core/shapes/useStore';
import { useUserWebSocketState } from '../../../core/socket/useUserWebSocketState';
import { openDeviceLine } from '../../../devices/commands/deviceLine';
import { DeviceFirmwareNotice } from '../../../devices/firmware/DeviceFirmwareNotice';
import { useFirmware } from '../../../devices/firmware/useFirmware';
import { DeviceProvider } from '../../../devices/host/DeviceContext';
import { useScreenInFront } from '../../../devices/interaction/useScreenInFront';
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
import { feedbackOf, resultText } from './feedback';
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
  const screen = useScreenInFront();
  const [controller] = useState(() =>
    createDeviceSettings(openDeviceLine(pk, screen), registrationApi.getRegistration),
  );
  useEffect(() => controller.start(), [controller]);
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

  const isForbidden = status !== 'loading' && !verdict.ok && verdict.reason === 'permission';
  if (status === 'permission' || isForbidden) return <AppRequestState state="permission" />;

  const isReady = status === 'ready';
  const isOpen = isReady && verdict.ok && isConnected && isComplete && !isBlocked && !pending;
  const obstacle =
    !isReady || (verdict.ok && isConnected)
      ? null
      : verdict.ok
        ? feedback('connection')
        : i18n.t(verdict.messageKey);
  const { editable } = registrationSettingsSpec(registration);
  const advice = editable.includes('backlight') ? feedback('reported') : null;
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
          // The page is there: what went wrong is the change that was asked for.
          {...(result && result !== 'failed'
            ? { title: resultText(result, feedback), message: '' }
            : { message: feedback('readError') })}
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
            {progress ? feedback(progress) : result ? resultText(result, feedback) : advice}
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
    danger: { fontSize: textSize.small, color: theme.dangerText, textAlign: 'center' },
  });
