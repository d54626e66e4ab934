import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../../i18n/direction';
import { i18n, type PlainTextKey } from '../../../../i18n/i18n';
import { withAlpha } from '../../../../theme/color';
import { radius, space, textSize } from '../../../../theme/measures';
import { useActiveTheme } from '../../../../theme/ThemeProvider';
import { useAnnouncement } from '../../../../ui/accessibility/useAnnouncement';
import { useReducedMotion } from '../../../../ui/accessibility/useReducedMotion';
import { AppIcon } from '../../../../ui/text/AppIcon';
import { AppText } from '../../../../ui/text/AppText';
import { blamelessMessageKey } from '../../../commands/lineAnswer';
import type {
  ModbusGatewayOperation,
  ModbusGatewayWriteResult,
} from '../controller/createGatewayWrites';

interface Props {
  pending?: ModbusGatewayOperation;
  result?: ModbusGatewayWriteResult;
}

const MARKS = {
  success: 'check-circle-outline',
  warning: 'alert-outline',
  danger: 'close-circle-outline',
} as const;

type Status = ModbusGatewayWriteResult['status'];

const TONES: Partial<Record<Status, keyof typeof MARKS>> = {
  verified: 'success',
  failed: 'danger',
  invalid: 'danger',
};

const TEXTS: Partial<Record<Status, PlainTextKey>> = {
  verified: 'modbusGateway.operation_verified',
  invalid: 'modbusGateway.operation_invalid',
  unknown: 'modbusGateway.operation_unknown',
  device_silent: 'modbusGateway.operation_timeout',
  not_connected: 'modbusGateway.operation_connection',
};

/** What became of the last command. */
export function Feedback({ pending, result }: Props) {
  const { theme } = useActiveTheme();
  const text = feedbackText({ pending, result });
  useAnnouncement(text);
  if (!text) return null;
  const tone = (result && TONES[result.status]) ?? 'warning';
  const color = pending ? theme.accent : theme[tone];
  return (
    <View
      role="status"
      aria-live="polite"
      style={[styles.strip, { flexDirection: row(), backgroundColor: withAlpha(color, 0x12) }]}
    >
      {pending ? (
        <Waiting color={color} />
      ) : (
        <AppIcon name={MARKS[tone]} type="MaterialCommunityIcons" size={18} color={color} />
      )}
      <AppText style={[styles.text, { textAlign: textStart() }]}>{text}</AppText>
    </View>
  );
}

function Waiting({ color }: { color: string }) {
  const isStill = useReducedMotion();
  return isStill ? (
    <AppIcon name="clock-outline" type="MaterialCommunityIcons" size={18} color={color} />
  ) : (
    <ActivityIndicator size={18} color={color} />
  );
}

function feedbackText({ pending, result }: Props): string | null {
  if (pending) return i18n.t(`modbusGateway.operation_${pending.status}`);
  if (!result) return null;
  const { status, error } = result;
  return status === 'failed'
    ? i18n.t('modbusGateway.operation_failed', { error }).trim()
    : i18n.t(TEXTS[status] ?? blamelessMessageKey(status) ?? 'modbusGateway.operation_cancelled');
}

const styles = StyleSheet.create({
  strip: {
    padding: space.small,
    alignItems: 'center',
    gap: space.small,
    borderRadius: radius.small,
  },
  text: { flex: 1, fontSize: textSize.small },
});
