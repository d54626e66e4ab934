import { type RouteProp, useRoute } from '@react-navigation/native';
import { type ReactNode, useEffect } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { RouteParams } from '../../core/routes';
import { row } from '../../i18n/direction';
import { localizeDigits } from '../../i18n/digits';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { AutoDirectionText } from '../../ui/text/AutoDirectionText';
import { firmwarePolicy } from './firmwarePolicy';
import type { FirmwareUpdateState } from './firmwareSnapshots';
import {
  FIRMWARE_STATUS_LOOKS,
  firmwareUpdatePresentation,
  type FirmwareUpdatePresentation,
} from './firmwareUpdatePresentation';
import type { FirmwareMetadata, FirmwareRelease } from './release';
import { useCanUpdateFirmware, useFirmware, useFirmwareOnline } from './useFirmware';

/** Whether a device needs new firmware, and the way there. An update goes on when the screen is left. */
export function RegistrationUpdate() {
  const { registration } = useRoute<RouteProp<RouteParams, 'RegistrationUpdate'>>().params;
  const { pk } = registration;
  const styles = useThemedStyles(makeStyles);
  const { bottom } = useSafeAreaInsets();
  const snapshot = useFirmware(pk, (current) => current);
  const canUpdate = useCanUpdateFirmware(pk);
  const isOnline = useFirmwareOnline(registration);
  const { update, error } = snapshot;
  const shown = firmwareUpdatePresentation(snapshot);
  const hasFailed = error !== null || update.metadataStatus === 'error';
  const checkStatus = () => void firmwarePolicy.checkStatus(pk);

  useEffect(() => void firmwarePolicy.checkStatus(pk), [pk]);

  return (
    <AppScreen>
      <AppHeader back title={i18n.t('home.deviceUpdate')} subtitle={registration.name} />
      <ScrollView
        style={styles.scroll}
        contentContainerStyle={[styles.column, { paddingBottom: Math.max(bottom, space.large) }]}
      >
        <StatusCard shown={shown} update={update} />
        {update.metadata ? (
          <Versions
            metadata={update.metadata}
            isMandatory={shown.available && update.metadata.latest.necessary === true}
            isOld={update.metadataStatus !== 'ready'}
          />
        ) : null}
        {update.metadata ? <ReleaseDetails release={update.metadata.latest} /> : null}
        {update.metadataStatus === 'permission' ? (
          <Hint text="firmwarePolicy.metadataRestricted" />
        ) : null}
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
          />
        ) : null}
        {!isOnline && (snapshot.required || shown.available) ? (
          <Hint text="home.deviceOfflineHint" />
        ) : null}
        {!shown.busy && !hasFailed ? (
          <AppButton
            title={i18n.t('firmwarePolicy.checkStatus')}
            loading={shown.checking}
            onPress={checkStatus}
          />
        ) : null}
      </ScrollView>
    </AppScreen>
  );
}

function StatusCard({
  shown: { status, busy, checking },
  update,
}: {
  shown: FirmwareUpdatePresentation;
  update: FirmwareUpdateState;
}) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const look = FIRMWARE_STATUS_LOOKS[status];
  const tone = theme[look.tone];
  const isTurning = !look.icon || (status === 'uncertain' && checking);
  return (
    <View aria-live="polite" style={[styles.card, styles.status]}>
      <View style={[styles.emblem, { backgroundColor: withAlpha(tone, 0x1a) }]}>
        {isTurning ? (
          <ActivityIndicator size="large" color={tone} />
        ) : (
          <AppIcon name={look.icon ?? 'sync'} size={38} color={tone} />
        )}
      </View>
      <AppText role="heading" aria-level={2} style={styles.statusTitle}>
        {i18n.t(look.title)}
      </AppText>
      <AppText style={styles.statusBody}>{i18n.t(look.body)}</AppText>
      {busy && update.report ? (
        <AppText style={styles.statusBody}>
          {i18n.t('firmwarePolicy.deviceReport', { state: localizeDigits(update.report) })}
        </AppText>
      ) : null}
      {update.status === 'failed' ? (
        <AppText style={[styles.statusBody, { color: theme.danger }]}>
          {i18n.t('firmwarePolicy.dispatchFailed')}
        </AppText>
      ) : null}
    </View>
  );
}

function Versions({
  metadata: { current, latest },
  isMandatory,
  isOld,
}: {
  metadata: FirmwareMetadata;
  isMandatory: boolean;
  /** From an earlier check, since the last one failed or is still under way. */
  isOld: boolean;
}) {
  const styles = useThemedStyles(makeStyles);
  return (
    <Card title="home.update.versionsTitle">
      <View style={styles.versions}>
        <Version label="home.update.currentVersion" release={current} />
        <Version label="home.update.latestVersion" release={latest}>
          {isMandatory ? (
            <AppText style={styles.mandatory}>{i18n.t('firmwarePolicy.mandatoryRelease')}</AppText>
          ) : null}
        </Version>
      </View>
      {isOld ? (
        <AppText style={styles.note}>{i18n.t('home.update.versionsRetained')}</AppText>
      ) : null}
    </Card>
  );
}

function Version({
  label,
  release,
  children,
}: {
  label: PlainTextKey;
  release: FirmwareRelease;
  children?: ReactNode;
}) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.version}>
      <AppText style={styles.note}>{i18n.t(label)}</AppText>
      <AppText style={styles.number}>{localizeDigits(release.version)}</AppText>
      {children}
    </View>
  );
}

const DETAILS = [
  ['warnings', 'home.update.updateWarnings'],
  ['changes', 'home.update.updateChanges'],
  ['notes', 'home.update.updateNotes'],
] as const;

function ReleaseDetails({ release }: { release: FirmwareRelease }) {
  const styles = useThemedStyles(makeStyles);
  const filled = DETAILS.filter(([field]) => release[field]?.trim());
  if (filled.length === 0) return null;
  return (
    <Card title="home.update.releaseDetails">
      {filled.map(([field, label]) => (
        <View key={field} style={styles.detail}>
          <AppText style={styles.note}>{i18n.t(label)}</AppText>
          <AutoDirectionText>{release[field]}</AutoDirectionText>
        </View>
      ))}
    </Card>
  );
}

function Card({ title, children }: { title: PlainTextKey; children: ReactNode }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.card}>
      <AppText role="heading" aria-level={2} style={styles.cardTitle}>
        {i18n.t(title)}
      </AppText>
      {children}
    </View>
  );
}

function Hint({ text }: { text: PlainTextKey }) {
  const styles = useThemedStyles(makeStyles);
  return <AppText style={styles.hint}>{i18n.t(text)}</AppText>;
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    scroll: { width: '100%' },
    column: {
      width: '100%',
      maxWidth: 760,
      alignSelf: 'center',
      paddingHorizontal: space.screen,
      gap: space.medium,
    },
    card: {
      padding: space.large,
      gap: space.small,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    cardTitle: { fontFamily: font.bold },
    status: { alignItems: 'center', paddingVertical: space.huge },
    emblem: {
      width: 76,
      height: 76,
      borderRadius: radius.round,
      alignItems: 'center',
      justifyContent: 'center',
    },
    statusTitle: { fontSize: textSize.title, fontFamily: font.bold, textAlign: 'center' },
    statusBody: {
      fontSize: textSize.note,
      lineHeight: 22,
      color: theme.textSecondary,
      textAlign: 'center',
    },
    versions: { flexDirection: row(), flexWrap: 'wrap', gap: space.medium },
    version: { flexGrow: 1, flexBasis: 140 },
    number: { fontSize: textSize.figure, lineHeight: 44, fontFamily: font.bold },
    mandatory: { fontSize: textSize.small, color: theme.warning },
    note: { fontSize: textSize.small, lineHeight: 20, color: theme.textSecondary },
    detail: { gap: space.hair },
    hint: {
      fontSize: textSize.small,
      lineHeight: 20,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
