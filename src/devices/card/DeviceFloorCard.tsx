import { StyleSheet, View } from 'react-native';
import { select } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { elevation, space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon, type IconFamily, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { DeviceFirmwareNotice } from '../firmware/DeviceFirmwareNotice';
import { deviceStatusKey } from './DeviceCardHeader';

interface Props {
  name: string;
  icon: IconName;
  iconType?: IconFamily;
  online: boolean;
  /** Reached through another device. */
  bridged: boolean;
  /** On or busy, whatever that means for the device. */
  active: boolean;
  /** Its colour says whether it is on. Other devices are only reached or not. */
  switches?: boolean;
  /** Opens its controls, also while it is offline. */
  onPress: () => void;
}

/** A device on the floor plan. */
export function DeviceFloorCard({
  name,
  icon,
  iconType,
  online,
  bridged,
  active,
  switches = false,
  onPress,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const power = active ? 'public.on' : 'public.off';
  const state = online && switches ? power : deviceStatusKey({ isOnline: online, bridged });
  const reachable = bridged ? theme.accentSecondary : theme.success;
  return (
    <AppPressable
      accessibilityLabel={`${name}, ${i18n.t(state)}`}
      accessibilityHint={i18n.t('home.openDeviceDetails')}
      onPress={onPress}
      pressedStyle={styles.pressed}
      style={[styles.card, active && styles.lit]}
    >
      <View style={styles.icon}>
        <AppIcon
          name={icon}
          type={iconType}
          size={25}
          color={active ? theme.onAccent : theme.textSecondary}
        />
      </View>
      <AppText
        numberOfLines={large ? undefined : 1}
        // Larger text would cover the plan. It grows when the plan is zoomed in.
        maxFontSizeMultiplier={1.3}
        style={[styles.name, active && styles.litName]}
      >
        {name}
      </AppText>
      <View style={[styles.dot, { backgroundColor: online ? reachable : theme.offline }]} />
      <DeviceFirmwareNotice variant="floor" />
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.raised,
      width: 80,
      minHeight: 80,
      padding: space.tiny,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 16,
      backgroundColor: theme.surface,
    },
    lit: { backgroundColor: theme.accent },
    litName: { color: theme.onAccent },
    pressed: { opacity: 0.86, transform: [{ scale: 0.97 }] },
    icon: {
      width: 36,
      height: 36,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 12,
    },
    name: { width: '100%', fontSize: 10, lineHeight: 18, textAlign: 'center' },
    dot: {
      position: 'absolute',
      top: 7,
      ...select({ left: 7 }, { right: 7 }),
      width: 7,
      height: 7,
      borderRadius: 3.5,
    },
  });
