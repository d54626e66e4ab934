import { StyleSheet, View } from 'react-native';
import { textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space, textSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppSegmented } from '../buttons/AppSegmented';
import { AppText } from '../text/AppText';

/** Light, dark, or as the device has it. */
export function SettingsThemeToggle() {
  const { mode, setMode } = useActiveTheme();
  return (
    <View style={styles.toggle}>
      <AppText aria-hidden style={[styles.label, { textAlign: textStart() }]}>
        {i18n.t('account.theme')}
      </AppText>
      <AppSegmented
        accessibilityLabel={i18n.t('account.theme')}
        value={mode}
        onChange={setMode}
        options={[
          { value: 'system', icon: 'brightness-auto', label: i18n.t('account.themeSystem') },
          { value: 'light', icon: 'light-mode', label: i18n.t('account.themeLight') },
          { value: 'dark', icon: 'dark-mode', label: i18n.t('account.themeDark') },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  toggle: { padding: 14, gap: space.small },
  label: { fontSize: textSize.body },
});
