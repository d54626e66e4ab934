import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { googleAccountApi } from '../../../core/api/endpoints/googleAccountApi';
import { useWrite } from '../../../core/api/useWrite';
import { useApiResource } from '../../../core/api/useApiResource';
import { isPlainRecord } from '../../../core/model/records';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { useGoogleSignIn } from '../../../platform/googleSignIn';
import { radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { showAppMessage } from '../../../ui/dialogs/flash';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppImageRounded } from '../../../ui/text/AppImageRounded';
import { AppText } from '../../../ui/text/AppText';

interface GoogleAccount {
  email: string;
  picture?: string | null;
}
/** Nothing is linked. */
type None = '' | null;

const isAccount = (data: unknown): data is GoogleAccount =>
  isPlainRecord(data) &&
  typeof data['email'] === 'string' &&
  data['email'].trim() !== '' &&
  ['string', 'undefined'].includes(typeof (data['picture'] ?? undefined));
const isReply = (data: unknown): data is GoogleAccount | None =>
  data === null || data === '' || isAccount(data);
const isNone = (data: unknown) => !data;

/** The Google account that is linked with the user's. Another one takes its place. */
export function AccountGoogleCard() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { account, error, isBusy, read, link } = useGoogleAccount();
  const signIn = useGoogleSignIn((token) => void link(token));

  function press() {
    if (error) void read();
    else if (signIn) signIn();
    else showAppMessage({ message: i18n.t('account.googleNotSetUp'), type: 'info' });
  }

  const value = error ?? account?.email ?? i18n.t('form.email');
  return (
    <AppPressable
      accessibilityLabel={`Google, ${value}`}
      busy={isBusy}
      onPress={press}
      pressedStyle={styles.pressed}
      style={styles.card}
    >
      <View style={styles.picture}>
        {isBusy ? (
          <ActivityIndicator size="small" color={theme.accent} />
        ) : account?.picture ? (
          <AppImageRounded uri={account.picture} size={32} />
        ) : (
          <AppIcon name="google" type="MaterialCommunityIcons" size={20} color={theme.accent} />
        )}
      </View>
      <View style={styles.texts}>
        <AppText style={styles.label}>Google</AppText>
        <AppText style={[styles.value, !account && styles.none]}>{value}</AppText>
      </View>
      <AppIcon
        name={error ? 'refresh' : account ? 'swap-horiz' : 'add'}
        size={22}
        color={theme.textSecondary}
      />
    </AppPressable>
  );
}

function useGoogleAccount() {
  const linked = useApiResource(googleAccountApi.getGoogleAccount, {
    validate: isReply,
    isEmpty: isNone,
  });
  const linking = useWrite(googleAccountApi.createGoogleAccount, {
    action: i18n.t('account.connectedAccounts'),
    name: 'Google',
  });
  const { request } = linked;
  useEffect(() => void request(), [request]);
  return {
    account: linked.data || null,
    error: linking.errorMessage ?? linked.errorMessage,
    isBusy: linking.loading || linked.loading || linked.refreshing,
    read: async () => {
      linking.reset();
      await request();
    },
    link: async (accessToken: string) => {
      if (!accessToken.trim()) {
        showAppMessage({ message: i18n.t('requestState.invalidMessage'), type: 'danger' });
        return;
      }
      if ((await linking.request(accessToken)).ok) await request();
    },
  };
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      minHeight: 64,
      padding: 14,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    pressed: { backgroundColor: theme.divider },
    picture: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
    texts: { flex: 1 },
    label: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    value: { textAlign: textStart() },
    none: { color: theme.textSecondary },
  });
