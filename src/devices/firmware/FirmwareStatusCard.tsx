import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../../ui/accessibility/useAnnouncement';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import {
  FIRMWARE_STATUS_LOOKS,
  type FirmwareUpdatePresentation,
} from './firmwareUpdatePresentation';
import type { FirmwareUpdateState } from './policy/firmwareSnapshots';

interface Props {
  shown: FirmwareUpdatePresentation;
  update: FirmwareUpdateState;
}

/** Where the device stands, in a sign and a few words that are read out when they change. */
export function FirmwareStatusCard({ shown: { status, busy, checking }, update }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const look = FIRMWARE_STATUS_LOOKS[status];
  const tone = theme[look.tone];
  useAnnouncement(i18n.t(look.title));
  const isTurning = !look.icon || (status === 'uncertain' && checking);
  return (
    <View aria-live="polite" style={styles.card}>
      <View style={[styles.emblem, { backgroundColor: withAlpha(tone, 0x1a) }]}>
        {isTurning ? (
          <ActivityIndicator size="large" color={tone} />
        ) : (
          <AppIcon name={look.icon ?? 'sync'} size={38} color={tone} />
        )}
      </View>
      <AppText role="heading" aria-level={2} style={styles.title}>
        {i18n.t(look.title)}
      </AppText>
      <AppText style={styles.body}>{i18n.t(look.body)}</AppText>
      {busy && update.report ? (
        <AppText style={styles.body}>
          {i18n.t('firmwarePolicy.deviceReport', { state: localizeReport(update.report) })}
        </AppText>
      ) : null}
      {update.status === 'failed' ? (
        <AppText style={[styles.body, { color: theme.dangerText }]}>
          {i18n.t('firmwarePolicy.dispatchFailed')}
        </AppText>
      ) : null}
    </View>
  );
}

/** The words are the device's own; its progress is written as the language writes numbers. */
const localizeReport = (report: string) =>
  localizeDigits(report).replaceAll('%', i18n.locale === 'fa' ? '٪' : '%');

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      alignItems: 'center',
      paddingHorizontal: space.large,
      paddingVertical: space.huge,
      gap: space.small,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    emblem: {
      width: 76,
      height: 76,
      borderRadius: radius.round,
      alignItems: 'center',
      justifyContent: 'center',
    },
    title: { fontSize: textSize.title, fontFamily: font.bold, textAlign: 'center' },
    body: {
      fontSize: textSize.note,
      lineHeight: 22,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
