import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { toAsciiDigits } from '../../i18n/digits';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppFormField } from '../../ui/form/AppFormField';
import { AppPasswordField } from '../../ui/form/AppPasswordField';
import { AppSubmitButton } from '../../ui/form/AppSubmitButton';
import { FieldMessage } from '../../ui/form/FieldMessage';
import { textOf, useFormField } from '../../ui/form/formContext';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { WifiNetwork } from './wifiCredentials';
import { WifiNetworkSelector } from './WifiNetworkSelector';
import { WifiNetworkSheet } from './WifiNetworkSheet';
import { WifiSettingsButton } from './WifiSettingsButton';

interface Props {
  /** Whether the device can tell which networks it sees. */
  showNetworks: boolean;
  networks: readonly WifiNetwork[];
  scanning: boolean;
  scanError: string | null;
  submitError: string | null;
  isOutOfReach: boolean;
  submitTitle: string;
  onRescan: () => void;
}

/** The Wi-Fi of the home: chosen from what the device sees, or typed. */
export function WifiCredentialFields({
  showNetworks,
  networks,
  scanning,
  scanError,
  submitError,
  isOutOfReach,
  submitTitle,
  onRescan,
}: Props) {
  const name = useFormField('ssid');
  const password = useFormField('password');
  const [isManual, setManual] = useState(false);
  const [isListOpen, setListOpen] = useState(false);
  const ssid = textOf(name.value);
  const isTyped = !showNetworks || isManual;
  const selected = networks.find((network) => network.ssid === ssid);
  const needsPassword = isTyped || (selected ? selected.secure : ssid !== '');
  const isUnknown = !networks.some((network) => network.ssid.trim() === ssid.trim());
  /** A blank at an end of the name, which nobody would see. While typing it may be one between words. */
  const hasBlank = name.touched && ssid !== ssid.trim() && isUnknown;
  /** The phone's own network stands here first, and phones see some that devices do not. */
  const isUnseen =
    showNetworks && !scanning && scanError === null && ssid !== '' && isUnknown && !hasBlank;

  function choose(network: WifiNetwork) {
    name.setValue(network.ssid);
    // Set anew in any case: whether it may be empty depends on the network.
    password.setValue(network.secure ? password.value : '');
  }

  return (
    <>
      {isTyped ? (
        <TypedName hasBlank={hasBlank} />
      ) : (
        <>
          <WifiNetworkSelector
            selectedNetwork={selected}
            selectedSsid={ssid}
            scanning={scanning}
            hasNetworks={networks.length > 0}
            onPress={() => setListOpen(true)}
            onRefresh={onRescan}
          />
          <FieldMessage error={name.error} visible={name.showError} />
          <AppErrorMessage error={scanError} visible={scanError !== null} />
        </>
      )}
      <AppErrorMessage
        error={i18n.t('products.wifiNotSeen')}
        visible={isUnseen && (!isTyped || name.touched)}
      />
      {isManual ? <ListLink onPress={() => setManual(false)} /> : null}
      {/* A new field once the name is typed, or "next" on the keyboard would lead back to the name. */}
      {needsPassword ? <WifiPassword key={String(isTyped)} /> : null}
      <AppErrorMessage error={submitError} visible={submitError !== null} />
      {isOutOfReach ? <WifiSettingsButton /> : null}
      <AppSubmitButton title={submitTitle} />
      <WifiNetworkSheet
        visible={isListOpen}
        onClose={() => setListOpen(false)}
        networks={networks}
        scanning={scanning}
        selectedSsid={ssid}
        onSelect={choose}
        onRefresh={onRescan}
        onManual={() => setManual(true)}
      />
    </>
  );
}

function TypedName({ hasBlank }: { hasBlank: boolean }) {
  return (
    <>
      <AppFormField
        name="ssid"
        iconName="router"
        placeholder={i18n.t('form.wifiName')}
        autoCapitalize="none"
        autoComplete="off"
      />
      <AppErrorMessage error={i18n.t('products.blankInWifiName')} visible={hasBlank} />
    </>
  );
}

function WifiPassword() {
  const { setValue } = useFormField('password');
  return (
    <AppPasswordField
      name="password"
      iconName="lock"
      placeholder={i18n.t('form.password')}
      // This password belongs to no account: password managers shall neither offer nor keep one.
      autoComplete="off"
      // Wi-Fi passwords have no Persian digits, and nobody sees in a hidden field that some were typed.
      onChangeText={(text) => setValue(toAsciiDigits(text))}
    />
  );
}

function ListLink({ onPress }: { onPress: () => void }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const label = i18n.t('products.chooseFromList');
  return (
    <AppPressable accessibilityLabel={label} onPress={onPress} style={styles.link}>
      <AppIcon
        name="format-list-bulleted"
        type="MaterialCommunityIcons"
        size={18}
        color={theme.accent}
      />
      <AppText style={styles.linkLabel}>{label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    link: {
      minHeight: touchSize,
      paddingHorizontal: space.medium,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      alignSelf: 'center',
      gap: space.small,
    },
    linkLabel: { flexShrink: 1, fontSize: textSize.note, color: theme.accent },
  });
