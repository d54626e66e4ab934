import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import * as v from 'valibot';
import { useStore } from '../../core/shapes/useStore';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { randomUUID } from '../../platform/randomId';
import { withAlpha } from '../../theme/color';
import { columnWidth, elevation, font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppForm } from '../../ui/form/AppForm';
import { requiredText } from '../../ui/form/requiredText';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { localRegistrationApi } from './provisioning/localRegistrationApi';
import { WifiCredentialFields } from './WifiCredentialFields';
import { createWifiCredentials } from './wifiCredentials';
import type { WifiStepProps } from './wifiStep';

/** Asks for the Wi-Fi of the home and hands it to the device. The password lives no longer than this step. */
export function ProductWifi(wizard: WifiStepProps) {
  const { rescan, submit, isClosed, ...state } = useWifiCredentials(wizard);
  return (
    <AppForm
      initialValues={{ ssid: wizard.ssid, password: '' }}
      validationSchema={v.pipe(
        v.object({ ssid: requiredText(), password: v.string() }),
        v.forward(
          v.check(
            ({ ssid, password }) => password !== '' || !isClosed(ssid),
            i18n.t('error.required'),
          ),
          ['password'],
        ),
      )}
      onSubmit={(values) => submit(values.ssid, values.password)}
      style={styles.form}
    >
      <Intro />
      <WifiCredentialFields
        {...state}
        showNetworks={wizard.firmwareType === 'mqtt'}
        submitTitle={i18n.t('public.accept')}
        onRescan={rescan}
      />
    </AppForm>
  );
}

function useWifiCredentials({
  productDetail,
  firmwareType,
  setSsid,
  setRegID,
  nextStep,
}: WifiStepProps) {
  const { local_url: address } = productDetail.firmware;
  const [credentials] = useState(() =>
    createWifiCredentials({
      firmwareType,
      getNetworks: (refresh, options) =>
        localRegistrationApi.getNetworks(address, refresh, options),
      postCredentials: (...given) => localRegistrationApi.postCredentials(address, ...given),
      getStatus: (options) => localRegistrationApi.getStatus(address, options),
      makeId: randomUUID,
      onAccepted(name, id) {
        setSsid(name);
        setRegID(id);
        nextStep();
      },
    }),
  );
  useEffect(() => credentials.start(), [credentials]);
  const { rescan, submit, isClosed } = credentials;
  return { ...useStore(credentials), rescan, submit, isClosed };
}

function Intro() {
  const { theme } = useActiveTheme();
  const intro = useThemedStyles(makeStyles);
  const large = useLargeText();
  return (
    <View style={intro.card}>
      {large ? null : (
        <View style={intro.chip}>
          <AppIcon name="wifi-cog" type="MaterialCommunityIcons" size={26} color={theme.accent} />
        </View>
      )}
      <View style={intro.texts}>
        <AppText style={intro.title}>{i18n.t('products.enterWiFiCredentials')}</AppText>
        <AppText style={intro.hint}>{i18n.t('products.PlaceNearRouter')}</AppText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  form: { width: '100%', maxWidth: columnWidth + 2 * space.screen, alignSelf: 'center' },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      marginVertical: space.small,
      padding: space.large,
      borderRadius: radius.large,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      backgroundColor: theme.surface,
    },
    chip: {
      width: 48,
      height: 48,
      borderRadius: 16,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: withAlpha(theme.accent, 0x18),
    },
    texts: { flex: 1, gap: space.tiny },
    title: { fontFamily: font.bold },
    hint: { fontSize: textSize.note, lineHeight: 22, color: theme.textSecondary },
  });
