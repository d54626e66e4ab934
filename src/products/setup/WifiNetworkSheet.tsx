import { useRef } from 'react';
import {
  ActivityIndicator,
  ScrollView,
  StyleSheet,
  View,
  type PressableInstance,
} from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { Sheet } from '../../ui/dialogs/Sheet';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { WifiNetwork } from './wifiCredentials';
import { RescanButton, signalIcon } from './WifiNetworkSelector';

interface Props {
  visible: boolean;
  onClose: () => void;
  networks?: readonly WifiNetwork[];
  scanning: boolean;
  selectedSsid: string;
  onSelect: (network: WifiNetwork) => void;
  onRefresh: () => void;
  /** Somebody wants to type the name. */
  onManual: () => void;
}

/** The networks that the device sees, to choose one. */
export function WifiNetworkSheet({
  visible,
  onClose,
  networks = [],
  scanning,
  selectedSsid,
  onSelect,
  onRefresh,
  onManual,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const rescan = useRef<PressableInstance>(null);

  function choose(network: WifiNetwork) {
    onSelect(network);
    onClose();
  }

  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      label={i18n.t('products.nearbyNetworks')}
      initialFocusRef={rescan}
    >
      <View style={styles.header}>
        <AppText role="heading" aria-level={2} style={styles.title}>
          {i18n.t('products.nearbyNetworks')}
        </AppText>
        <RescanButton ref={rescan} scanning={scanning} onPress={onRefresh} />
      </View>
      {networks.length > 0 ? (
        <ScrollView
          {...groupProps('radiogroup', i18n.t('products.selectNetworkPrompt'))}
          nestedScrollEnabled
          style={styles.list}
        >
          {networks.map((network, index) => (
            <NetworkRow
              key={`${network.ssid}-${index}`}
              network={network}
              selected={network.ssid === selectedSsid}
              onPress={() => choose(network)}
            />
          ))}
        </ScrollView>
      ) : (
        <View role="status" aria-live="polite" style={styles.empty}>
          {scanning ? (
            <ActivityIndicator size="large" color={theme.accent} />
          ) : (
            <AppIcon name="wifi-off" type="MaterialCommunityIcons" size={36} />
          )}
          <AppText style={styles.reason}>
            {i18n.t(scanning ? 'products.scanningNetworks' : 'products.noNetworksFound')}
          </AppText>
        </View>
      )}
      <AppPressable
        accessibilityLabel={i18n.t('products.hiddenNetworkManual')}
        onPress={() => {
          onManual();
          onClose();
        }}
        style={styles.manual}
      >
        <AppIcon
          name="pencil-outline"
          type="MaterialCommunityIcons"
          size={20}
          color={theme.accent}
        />
        <AppText style={styles.manualLabel}>{i18n.t('products.hiddenNetworkManual')}</AppText>
      </AppPressable>
    </Sheet>
  );
}

interface RowProps {
  network: WifiNetwork;
  selected: boolean;
  onPress: () => void;
}

function NetworkRow({ network: { ssid, rssi, secure }, selected, onPress }: RowProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      role="radio"
      accessibilityLabel={ssid}
      accessibilityState={{ selected, checked: selected }}
      insetFocus
      onPress={onPress}
      style={[styles.network, selected && styles.selected]}
    >
      <AppIcon
        name={signalIcon(rssi)}
        type="MaterialCommunityIcons"
        size={22}
        color={theme.accent}
      />
      <AppText style={styles.name}>{ssid}</AppText>
      {secure ? <AppIcon name="lock" type="MaterialCommunityIcons" size={16} /> : null}
      {selected ? (
        <AppIcon name="check-circle" type="MaterialCommunityIcons" size={20} color={theme.accent} />
      ) : null}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    header: { flexDirection: row(), alignItems: 'center', justifyContent: 'space-between' },
    title: { flexShrink: 1, fontSize: textSize.title, fontFamily: font.bold },
    list: { flexGrow: 0, flexShrink: 1 },
    network: {
      minHeight: 52,
      marginTop: space.small,
      paddingHorizontal: space.medium,
      paddingVertical: space.small,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    selected: { borderColor: theme.accent, backgroundColor: withAlpha(theme.accent, 0x12) },
    name: { flex: 1, minWidth: 0 },
    empty: { alignItems: 'center', gap: space.medium, paddingVertical: space.huge },
    reason: { lineHeight: 24, color: theme.textSecondary, textAlign: 'center' },
    manual: {
      minHeight: touchSize,
      marginTop: space.medium,
      paddingHorizontal: space.medium,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    manualLabel: { flex: 1, color: theme.accent },
  });
