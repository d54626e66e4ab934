import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { ProductDetailRecord } from '../catalogue/catalogueRecords';
import { AppRadarScanner } from './AppRadarScanner';
import { PROVISIONING_NETWORK_MODE } from './provisioning/availability';
import type { FirmwareType, ModuleInfo } from './provisioning/provisioningFlows';
import {
  PROVISIONING_ERROR,
  PROVISIONING_PHASE,
  PROVISIONING_STATUS,
  type ProvisioningState,
} from './provisioning/provisioningState';
import { useProvisioningTask } from './provisioning/useProvisioningTask';
import { SetupPage } from './SetupPage';
import { connectionTask } from './setupTasks';
import { WifiSettingsButton } from './WifiSettingsButton';

interface Props {
  productDetail: ProductDetailRecord;
  setModuleInfo: (moduleInfo: ModuleInfo) => void;
  setFirmwareType: (firmwareType: FirmwareType) => void;
  nextStep: () => void;
}

/** Waits until the phone has joined the device's own network, and finds the device there. */
export function ProductConnection({
  productDetail: { firmware },
  setModuleInfo,
  setFirmwareType,
  nextStep,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const localUrl = firmware.local_url;

  const { state, restart } = useProvisioningTask({
    enabled: localUrl !== '',
    initialPhase: PROVISIONING_PHASE.CONNECTING,
    networkMode: PROVISIONING_NETWORK_MODE.LOCAL,
    operationKey: localUrl,
    task: connectionTask(localUrl, (found) => {
      setModuleInfo(found.moduleInfo);
      setFirmwareType(found.firmwareType);
      nextStep();
    }),
  });
  const hasFailed = state.status === PROVISIONING_STATUS.FAILED;
  const hint = hintOf(state, localUrl);

  return (
    <SetupPage footer={<WayOn onRetry={hasFailed ? restart : null} />}>
      <View style={styles.radar}>
        <AppRadarScanner />
      </View>
      <AppText style={styles.instruction}>{i18n.t('products.connectPhoneToAp')}</AppText>
      <View style={styles.network}>
        <AppIcon name="wifi" size={20} color={theme.accent} />
        <AppText style={styles.name}>{`${firmware.ssid_prefix}xxxx`}</AppText>
      </View>
      <View role="status" aria-live="polite" style={styles.hints}>
        {hint ? (
          <AppText style={[styles.hint, hasFailed && styles.failure]}>{i18n.t(hint)}</AppText>
        ) : null}
        <AppText style={styles.advice}>{i18n.t(adviceOf(state, localUrl))}</AppText>
      </View>
    </SetupPage>
  );
}

function WayOn({ onRetry }: { onRetry: (() => void) | null }) {
  if (!onRetry) return <WifiSettingsButton />;
  return <AppButton title={i18n.t('products.tryAgain')} onPress={onRetry} />;
}

function hintOf({ status, errorCode }: ProvisioningState, localUrl: string): PlainTextKey | null {
  if (localUrl === '') return null;
  if (status === PROVISIONING_STATUS.PAUSED) return 'products.provisioningPaused';
  // Phones prefer mobile data and a VPN to a Wi-Fi network without internet.
  if (status !== PROVISIONING_STATUS.FAILED) return 'products.connectionOnlyWifi';
  return errorCode === PROVISIONING_ERROR.INVALID_RESPONSE
    ? 'products.provisioningInvalidResponse'
    : 'products.provisioningConnectionTimeout';
}

function adviceOf({ status }: ProvisioningState, localUrl: string): PlainTextKey {
  // The catalogue does not say at which address such a device answers.
  if (localUrl === '') return 'products.notSupported';
  return status === PROVISIONING_STATUS.FAILED
    ? 'products.connectionAdvice'
    : 'products.connectionWait';
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    radar: {
      alignItems: 'center',
      paddingVertical: space.large,
      borderRadius: radius.large,
      overflow: 'hidden',
      backgroundColor: theme.surface,
    },
    instruction: { textAlign: 'center', lineHeight: 26 },
    network: {
      flexDirection: row(),
      alignSelf: 'center',
      alignItems: 'center',
      gap: space.small,
      paddingVertical: space.small,
      paddingHorizontal: space.large,
      borderRadius: radius.round,
      backgroundColor: withAlpha(theme.accent, 0x12),
    },
    name: { flexShrink: 1, fontFamily: font.bold },
    hints: { gap: space.small },
    hint: { textAlign: 'center', lineHeight: 24 },
    failure: { color: theme.dangerText },
    advice: {
      fontSize: textSize.note,
      lineHeight: 22,
      textAlign: 'center',
      color: theme.textSecondary,
    },
  });
