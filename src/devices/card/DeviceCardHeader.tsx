import { Platform, StyleSheet, View, type AccessibilityActionEvent } from 'react-native';
import { localizeNumber } from '../../i18n/digits';
import { marginEnd, row, textStart } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { font, radius, space, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { accessibilityProps } from '../../ui/accessibility/accessibilityProps';
import { useFocusRing } from '../../ui/accessibility/useFocusRing';
import { webFocusStyle } from '../../ui/accessibility/webFocusStyle';
import { AppIcon, type IconFamily, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { DeviceFirmwareNotice } from '../firmware/DeviceFirmwareNotice';
import {
  useDeviceReorderAccessibility,
  type DeviceReorderAccessibility,
} from './DeviceReorderAccessibility';

export interface DeviceStatus {
  isOnline: boolean;
  /** Reached through another device. */
  bridged: boolean;
}

interface Props extends DeviceStatus {
  name: string;
  icon?: IconName;
  iconType?: IconFamily;
  /** Says in place of the connection what the person should know first. */
  notice?: CardNotice | null;
}

export interface CardNotice {
  messageKey: PlainTextKey;
  tone: 'danger' | 'quiet';
}

export function deviceStatusKey({ isOnline, bridged }: DeviceStatus): PlainTextKey {
  if (!isOnline) return 'public.offline';
  return bridged ? 'home.statusBridged' : 'public.online';
}

type Standing = DeviceStatus & Pick<Props, 'notice'>;

/** What stands under the name of a device: the marks on its controls have no words. */
export const deviceStatusText = ({ notice, ...status }: Standing) =>
  i18n.t(notice?.messageKey ?? deviceStatusKey(status));

/**
 * How the device stands, for those who hear the app. A failed command is told on its own control, where
 * it can be tried again; why no control can be pressed is told only here.
 */
export const deviceStanding = ({ notice, ...status }: Standing) =>
  i18n.t(notice?.tone === 'quiet' ? notice.messageKey : deviceStatusKey(status));

/** Which device this is and how it stands. The card behind it says the same by its label. */
export function DeviceCardHeader({
  name,
  isOnline,
  bridged,
  icon = 'devices-other',
  iconType = 'MaterialIcons',
  notice = null,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const moves = useDeviceReorderAccessibility();
  const large = useLargeText();
  const status = deviceStatusText({ isOnline, bridged, notice });
  const online = bridged ? theme.accentSecondary : theme.accent;
  const isAlarming = notice?.tone === 'danger';
  const dot = isAlarming ? theme.danger : isOnline && !notice ? online : theme.offline;
  return (
    <Movable moves={moves} label={`${name}, ${status}`}>
      {large ? null : (
        <View style={styles.icon}>
          <AppIcon
            name={icon}
            type={iconType}
            size={20}
            color={isOnline ? theme.accent : theme.offline}
          />
        </View>
      )}
      <View style={styles.texts}>
        <View aria-hidden>
          <AppText style={styles.name}>{name}</AppText>
          <View style={styles.status}>
            <View style={[styles.dot, { backgroundColor: dot }]} />
            <AppText style={[styles.statusText, isAlarming && styles.alarm]}>{status}</AppText>
          </View>
        </View>
        <DeviceFirmwareNotice />
      </View>
    </Movable>
  );
}

interface MovableProps {
  moves: DeviceReorderAccessibility | null;
  label: string;
  children: React.ReactNode;
}

/** Where devices can be put in order, a screen reader or the arrow keys move them by their header. */
function Movable({ moves, label, children }: MovableProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { focused, focusProps } = useFocusRing(!moves || moves.busy);
  if (!moves) return <View style={styles.header}>{children}</View>;
  const { onMoveUp, onMoveDown, busy, place, count } = moves;
  const move = (step: (() => void) | undefined) => {
    if (!busy) step?.();
  };
  return (
    <View
      {...focusProps('header')}
      accessible
      role="slider"
      {...accessibilityProps(
        'slider',
        { disabled: busy, busy },
        {
          min: 1,
          max: count,
          now: place,
          text: i18n.t('home.placeOf', {
            place: localizeNumber(place, 0),
            count: localizeNumber(count, 0),
          }),
        },
      )}
      // On a phone the finger of a blind person lands here on the device's name, and expects to hear it.
      aria-label={Platform.OS === 'web' ? i18n.t('home.devicePlaceTitle') : label}
      accessibilityHint={i18n.t('home.deviceReorderHint')}
      accessibilityActions={[
        ...(onMoveUp ? [{ name: 'decrement', label: i18n.t('home.moveDeviceEarlier') }] : []),
        ...(onMoveDown ? [{ name: 'increment', label: i18n.t('home.moveDeviceLater') }] : []),
      ]}
      onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) =>
        move(nativeEvent.actionName === 'decrement' ? onMoveUp : onMoveDown)
      }
      tabIndex={busy ? -1 : 0}
      onKeyDown={({ nativeEvent: { key } }) => {
        if (key === 'ArrowUp') move(onMoveUp);
        if (key === 'ArrowDown') move(onMoveDown);
      }}
      style={[styles.header, marginEnd(touchSize), webFocusStyle(theme.accent, focused)]}
    >
      {children}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    header: {
      flex: 1,
      minWidth: 0,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderRadius: radius.medium,
      // A press on the header goes through to the card behind it, and opens it.
      pointerEvents: 'none',
    },
    icon: {
      width: 40,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 12,
      backgroundColor: theme.background,
    },
    texts: { flex: 1, minWidth: 0 },
    name: { fontFamily: font.bold, fontSize: 14, lineHeight: 22, textAlign: textStart() },
    status: { flexDirection: row(), alignItems: 'center', gap: 5 },
    dot: { width: 6, height: 6, borderRadius: 3 },
    statusText: {
      flexShrink: 1,
      fontSize: 10,
      lineHeight: 16,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
    alarm: { color: theme.dangerText },
  });
