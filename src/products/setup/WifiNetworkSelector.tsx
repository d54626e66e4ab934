import type { Ref } from 'react';
import { ActivityIndicator, StyleSheet, View, type PressableInstance } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { WifiNetwork } from './wifiCredentials';

/** The sign for a signal of that strength, from the MaterialCommunityIcons. */
export function signalIcon(rssi: number): IconName {
  if (rssi >= -55) return 'wifi-strength-4';
  if (rssi >= -65) return 'wifi-strength-3';
  if (rssi >= -75) return 'wifi-strength-2';
  return 'wifi-strength-1';
}

interface Props {
  selectedNetwork: WifiNetwork | undefined;
  /** The chosen name, whether or not the device sees such a network. */
  selectedSsid: string;
  scanning: boolean;
  hasNetworks: boolean;
  /** Opens the list. */
  onPress: () => void;
  onRefresh: () => void;
}

/** Shows the chosen network and leads to the others. */
export function WifiNetworkSelector({
  selectedNetwork,
  selectedSsid,
  scanning,
  hasNetworks,
  onPress,
  onRefresh,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const label = selectedSsid || i18n.t(promptFor(scanning, hasNetworks));
  return (
    <View style={styles.row}>
      <AppPressable
        accessibilityLabel={label}
        accessibilityHint={i18n.t('products.nearbyNetworks')}
        onPress={onPress}
        style={styles.choice}
      >
        <AppIcon
          name={selectedSsid ? signalIcon(selectedNetwork?.rssi ?? -100) : 'wifi'}
          type="MaterialCommunityIcons"
          size={22}
          color={selectedSsid ? theme.accent : undefined}
        />
        <AppText style={[styles.name, !selectedSsid && styles.prompt]}>{label}</AppText>
        {selectedNetwork?.secure ? (
          <AppIcon name="lock" type="MaterialCommunityIcons" size={16} />
        ) : null}
        <AppIcon name="chevron-down" type="MaterialCommunityIcons" size={22} />
      </AppPressable>
      <RescanButton scanning={scanning} onPress={onRefresh} />
    </View>
  );
}

function promptFor(scanning: boolean, hasNetworks: boolean) {
  if (scanning) return 'products.scanningNetworks';
  return hasNetworks ? 'products.selectNetworkPrompt' : 'products.noNetworksShort';
}

interface RescanProps {
  scanning: boolean;
  onPress: () => void;
  ref?: Ref<PressableInstance>;
}

export function RescanButton({ scanning, onPress, ref }: RescanProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      ref={ref}
      accessibilityLabel={i18n.t(scanning ? 'products.scanningNetworks' : 'products.rescan')}
      busy={scanning}
      onPress={onPress}
      style={styles.rescan}
    >
      {scanning ? (
        <ActivityIndicator size="small" color={theme.accent} />
      ) : (
        <AppIcon name="refresh" size={22} color={theme.accent} />
      )}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      minHeight: 54,
      marginVertical: 10,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: 10,
      flexDirection: row(),
      alignItems: 'center',
      backgroundColor: theme.surface,
    },
    choice: {
      flex: 1,
      minHeight: touchSize,
      paddingHorizontal: space.medium,
      paddingVertical: space.small,
      borderRadius: 10,
      flexDirection: row(),
      // Large letters leave no room for the name beside the icons.
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: space.small,
    },
    rescan: {
      width: touchSize,
      height: touchSize,
      borderRadius: touchSize / 2,
      alignItems: 'center',
      justifyContent: 'center',
    },
    name: { flexGrow: 1, flexShrink: 1, flexBasis: 80, minWidth: 0 },
    prompt: { color: theme.textSecondary },
  });
