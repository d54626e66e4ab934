import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { userApi } from '../../core/api/endpoints/userApi';
import { useApiResource } from '../../core/api/useApiResource';
import { buildConfig } from '../../core/config/buildConfig';
import { runtimeConfig } from '../../core/config/runtimeConfig';
import { isPlainRecord } from '../../core/model/records';
import { routes } from '../../core/routes';
import { useAuth } from '../../core/session/AuthContext';
import { useStore } from '../../core/shapes/useStore';
import { useCanOpen } from '../../core/useCanOpen';
import { i18n } from '../../i18n/i18n';
import { asSentence } from '../../i18n/textDirection';
import { openAppSettings } from '../../platform/systemSettings';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { DangerButton } from '../../ui/buttons/DangerButton';
import { AppAlert2B } from '../../ui/dialogs/alerts';
import { AppLanguageBottomSheet } from '../../ui/dialogs/AppLanguageBottomSheet';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { SettingsMenuRow } from '../../ui/settings/SettingsMenuRow';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { SettingsThemeToggle } from '../../ui/settings/SettingsThemeToggle';
import { ReadState } from '../../ui/state/ReadState';
import { AppScreen } from '../../ui/surface/AppScreen';
import { PageColumn } from '../../ui/surface/PageColumn';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { AppText } from '../../ui/text/AppText';
import { type AccountRow, HELP_ROWS, SECURITY_ROWS } from './accountMenu';
import { AccountProfileHero, type UserInfo } from './AccountProfileHero';
import { signOut } from './signOut';

const isUserInfo = (data: unknown): data is UserInfo => isPlainRecord(data);
const neverEmpty = () => false;

/** Everything about the signed-in person. It works also while their details cannot be read. */
export function AccountScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(makeStyles);
  const [isChoosingLanguage, setChoosingLanguage] = useState(false);
  const user = useApiResource(userApi.getUserInfo, { validate: isUserInfo, isEmpty: neverEmpty });
  const { request, cancel } = user;
  useFocusEffect(useCallback(() => void request(), [request]));
  const refreshProps = useListRefresh({ onRefresh: () => request(), onCancel: cancel });
  const canOpen = useCanOpen();
  const bottom = useTabBarSpace() + space.huge;
  const { powered_by } = useStore(runtimeConfig);

  const rowsOf = (rows: readonly AccountRow[]) =>
    rows
      .filter(({ route }) => canOpen(route))
      .map(({ route, icon, label }) => (
        <SettingsMenuRow
          key={route}
          icon={icon}
          label={i18n.t(label)}
          onPress={() => navigation.navigate(route)}
        />
      ));

  return (
    <AppScreen>
      <PageColumn
        {...refreshProps}
        contentContainerStyle={{ paddingTop: space.huge, paddingBottom: bottom }}
      >
        <ReadState compact of={user} />
        {user.data ? (
          <AccountProfileHero
            user={user.data}
            onEdit={canOpen(routes.PROFILE) ? () => navigation.navigate(routes.PROFILE) : undefined}
          />
        ) : null}
        <SettingsSection title={i18n.t('account.sectionAccountSecurity')}>
          {rowsOf(SECURITY_ROWS)}
        </SettingsSection>
        <SettingsSection title={i18n.t('account.sectionPreferences')}>
          <SettingsThemeToggle />
          <SettingsMenuRow
            icon="language"
            label={i18n.t('account.selectLanguage')}
            onPress={() => setChoosingLanguage(true)}
          />
          {openAppSettings ? (
            <SettingsMenuRow
              icon="settings"
              label={i18n.t('account.settings')}
              onPress={() => void openAppSettings?.().catch(() => undefined)}
            />
          ) : null}
        </SettingsSection>
        <SettingsSection title={i18n.t('account.sectionHelp')}>{rowsOf(HELP_ROWS)}</SettingsSection>
        <SignOutButton />
        <View style={styles.footer}>
          <AppText style={styles.note}>
            {asSentence(
              `${buildConfig.name} ${i18n.t('app.version')}${buildConfig.version}`,
              i18n.locale,
            )}
          </AppText>
          {powered_by ? (
            <AppText style={styles.note}>{`${i18n.t('app.poweredBy')} ${powered_by}`}</AppText>
          ) : null}
        </View>
      </PageColumn>
      <AppLanguageBottomSheet
        visible={isChoosingLanguage}
        onClose={() => setChoosingLanguage(false)}
      />
    </AppScreen>
  );
}

function SignOutButton() {
  const auth = useAuth();
  const label = i18n.t('account.logout');
  return (
    <DangerButton
      icon="logout"
      title={label}
      onPress={() => {
        AppAlert2B(label, i18n.t('confirm.userLogout'), () => void signOut(() => auth.logOut()));
      }}
    />
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    footer: { alignItems: 'center', gap: space.hair },
    note: { fontSize: textSize.small, color: theme.textSecondary },
  });
