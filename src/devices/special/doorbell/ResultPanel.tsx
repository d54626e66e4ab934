import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../i18n/direction';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import { textTone, withAlpha } from '../../../theme/color';
import { radius, space, textSize } from '../../../theme/measures';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { useAnnouncement } from '../../../ui/accessibility/useAnnouncement';
import { AppIcon, type IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { blamelessMessageKey } from '../../commands/lineAnswer';
import type { DoorbellSaveStatus } from './createDoorbellController';

interface Look {
  color: 'success' | 'warning' | 'danger';
  icon: IconName;
}
const SUCCESS: Look = { color: 'success', icon: 'check-circle-outline' };
const WARNING: Look = { color: 'warning', icon: 'alert-outline' };
const DANGER: Look = { color: 'danger', icon: 'close-circle-outline' };

const LOOKS: Partial<Record<DoorbellSaveStatus, Look>> = {
  success: SUCCESS,
  rejected: DANGER,
  invalid: DANGER,
};

const TEXTS: Partial<Record<DoorbellSaveStatus, PlainTextKey>> = {
  success: 'doorbell.result_success',
  rejected: 'doorbell.result_rejected',
  invalid: 'doorbell.result_invalid',
  not_connected: 'doorbell.result_connection',
};

interface Props {
  status?: DoorbellSaveStatus;
  /** A save is under way. */
  pending: boolean;
}

/** What became of the last save. */
export function ResultPanel({ status, pending }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const text = pending
    ? i18n.t('home.commandPending')
    : status
      ? i18n.t(TEXTS[status] ?? blamelessMessageKey(status) ?? 'doorbell.result_timeout')
      : null;
  useAnnouncement(text);
  if (!text) return null;
  const look = pending || !status ? null : (LOOKS[status] ?? WARNING);
  const color = look ? theme[look.color] : theme.accent;
  return (
    <View
      accessible
      role="status"
      aria-live="polite"
      aria-label={text}
      style={[styles.panel, look && { backgroundColor: withAlpha(color, 0x14) }]}
    >
      {look ? (
        <AppIcon name={look.icon} type="MaterialCommunityIcons" size={20} color={color} />
      ) : (
        <ActivityIndicator size="small" color={color} />
      )}
      <AppText style={[styles.text, { color: textTone(theme.surfaceElevated, color) }]}>
        {text}
      </AppText>
    </View>
  );
}

const makeStyles = () =>
  StyleSheet.create({
    panel: {
      minHeight: 44,
      padding: space.small,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
    },
    text: { flex: 1, fontSize: textSize.small, textAlign: textStart() },
  });
