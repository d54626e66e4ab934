import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useDevice, useHomeConfirmed } from '../../core/family/useLiveHome';
import type { RouteParams } from '../../core/routes';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { AppText } from '../../ui/text/AppText';
import { firmwarePolicy } from './firmwarePolicy';
import { FirmwareReleases } from './FirmwareReleases';
import { FirmwareStatusCard } from './FirmwareStatusCard';
import { firmwareUpdatePresentation } from './firmwareUpdatePresentation';
import { useCanUpdateFirmware, useFirmware } from './useFirmware';

/** Whether a device needs new firmware, and the way there. An update goes on when the screen is left. */
export function RegistrationUpdate() {
  const { registrationPK: pk } = useRoute<RouteProp<RouteParams, 'RegistrationUpdate'>>().params;
  const registration = useDevice(pk);
  const styles = useThemedStyles(makeStyles);
  const { bottom } = useSafeAreaInsets();
  const snapshot = useFirmware(pk, (current) => current);
  const canUpdate = useCanUpdateFirmware(pk);
  const isOnline = !!registration?.device.is_online;
  const { update, error, required } = snapshot;
  const { metadata, metadataStatus } = update;
  const shown = firmwareUpdatePresentation(snapshot);
  const hasFailed = error !== null || metadataStatus === 'error';
  const checkStatus = () => void firmwarePolicy.checkStatus(pk);

  // On the first page shown the home is not there yet, or stands as the last run left it.
  const canCheck = useHomeConfirmed() && registration !== null;
  useEffect(() => {
    if (canCheck) void firmwarePolicy.checkStatus(pk);
  }, [pk, canCheck]);

  return (
    <AppScreen>
      <AppHeader
        back
        style={styles.header}
        title={i18n.t('home.deviceUpdate')}
        subtitle={registration?.name}
      />
      <ScrollView
        style={styles.scroll}
        contentContainerStyle={[styles.column, { paddingBottom: Math.max(bottom, space.large) }]}
      >
        <FirmwareStatusCard shown={shown} update={update} />
        {metadata ? (
          <FirmwareReleases
            metadata={metadata}
            available={shown.available}
            isOld={metadataStatus !== 'ready'}
          />
        ) : null}
        {metadataStatus === 'permission' ? <Hint text="firmwarePolicy.metadataRestricted" /> : null}
        {hasFailed ? (
          <AppRequestState
            compact
            state="error"
            title={i18n.t('home.update.checkFailedTitle')}
            message={i18n.t(error ? 'firmwarePolicy.checkFailed' : 'home.update.checkFailedBody')}
            retryLabel={i18n.t('firmwarePolicy.checkStatus')}
            onRetry={checkStatus}
          />
        ) : null}
        {shown.canStart ? (
          <AppButton
            title={i18n.t('firmwarePolicy.update')}
            disabled={!canUpdate}
            onPress={() => void firmwarePolicy.startUpdate(pk)}
            style={styles.update}
          />
        ) : null}
        {!isOnline && (required || shown.available) ? <Hint text="home.deviceOfflineHint" /> : null}
        {!shown.busy && !hasFailed ? (
          <CheckButton isChecking={shown.checking} onPress={checkStatus} />
        ) : null}
      </ScrollView>
    </AppScreen>
  );
}

function Hint({ text }: { text: PlainTextKey }) {
  const styles = useThemedStyles(makeStyles);
  return <AppText style={styles.hint}>{i18n.t(text)}</AppText>;
}

/** Looks quieter than the button that starts the update. */
function CheckButton({ isChecking, onPress }: { isChecking: boolean; onPress: () => void }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const label = i18n.t('firmwarePolicy.checkStatus');
  return (
    <AppPressable
      accessibilityLabel={label}
      busy={isChecking}
      onPress={onPress}
      style={styles.check}
    >
      {isChecking ? (
        <ActivityIndicator size="small" color={theme.accent} />
      ) : (
        <AppText style={styles.checkLabel}>{label}</AppText>
      )}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    // On a wide screen the header stands above the column of the content, and is no wider.
    header: { width: '100%', maxWidth: 760, alignSelf: 'center' },
    scroll: { width: '100%' },
    column: {
      width: '100%',
      maxWidth: 760,
      alignSelf: 'center',
      paddingHorizontal: space.screen,
      gap: space.medium,
    },
    update: { marginVertical: 0 },
    check: {
      minHeight: touchSize,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.medium,
      backgroundColor: withAlpha(theme.accent, 0x18),
    },
    checkLabel: { fontSize: textSize.body, color: theme.accent },
    hint: {
      fontSize: textSize.small,
      lineHeight: 20,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
