import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { restartApp } from '../../core/restartApp';
import { textStart } from '../../i18n/direction';
import { panelText } from '../../i18n/panelText';
import { openSystemSettings } from '../../platform/systemSettings';
import { textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppLanguageBottomSheet } from '../../ui/dialogs/AppLanguageBottomSheet';
import { SettingsMenuRow } from '../../ui/settings/SettingsMenuRow';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { AppText } from '../../ui/text/AppText';
import { columnsRow, columnStyle } from './columns';
import { SettingsNotice } from './SettingsNotice';
import { usePanel } from './usePanel';
import type { SettingsViewProps } from './usePanelSettings';

/** What only the administrator of this tablet may do. */
export function AdministrationView({ settings, columns }: SettingsViewProps) {
  const { presetPIN } = usePanel();
  const styles = useThemedStyles(makeStyles);
  const [isChoosingLanguage, setChoosingLanguage] = useState(false);
  const { admin, open, pending: disabled } = settings;
  const style = columnStyle(columns);
  return (
    <>
      {presetPIN ? (
        <SettingsNotice warning icon="key" message={panelText('presetChangeReminder')} />
      ) : null}
      <View style={columnsRow()}>
        <SettingsSection title={panelText('administration')} style={style}>
          <SettingsMenuRow
            icon="tune"
            label={panelText('access')}
            disabled={disabled}
            onPress={() => open('access')}
          />
          <SettingsMenuRow
            icon="password"
            label={panelText('changePin')}
            disabled={disabled}
            onPress={() => open('pin')}
          />
          <SettingsMenuRow
            icon="translate"
            label={panelText('language')}
            disabled={disabled}
            onPress={() => void admin.run(() => setChoosingLanguage(true))}
          />
        </SettingsSection>
        <SettingsSection title={panelText('applicationControls')} style={style}>
          <SettingsMenuRow
            icon="bedtime"
            label={panelText('screenSaver')}
            disabled={disabled}
            onPress={() => open('screenSaver')}
          />
          <SettingsMenuRow
            icon="restart-alt"
            label={panelText('restart')}
            disabled={disabled}
            onPress={() =>
              admin.confirm({
                title: panelText('restart'),
                message: panelText('restartConfirm'),
                failure: 'restartFailed',
                onAccept: () => restartApp('panel-manual'),
              })
            }
          />
          {openSystemSettings ? (
            <SettingsMenuRow
              icon="settings-applications"
              label={panelText('android')}
              disabled={disabled}
              onPress={() => void admin.run(() => openSystemSettings?.())}
            />
          ) : null}
          <SettingsMenuRow
            danger
            icon="logout"
            label={panelText('logout')}
            disabled={disabled}
            onPress={admin.logout}
          />
        </SettingsSection>
      </View>
      <AppText style={styles.text}>{panelText('automaticLock')}</AppText>
      <AppText style={styles.text}>{panelText('cloudMobileOnly')}</AppText>
      <AppLanguageBottomSheet
        visible={isChoosingLanguage}
        onClose={() => setChoosingLanguage(false)}
      />
    </>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    text: { fontSize: textSize.note, color: theme.textSecondary, textAlign: textStart() },
  });
