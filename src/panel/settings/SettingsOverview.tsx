import { StyleSheet, View } from 'react-native';
import { buildConfig } from '../../core/config/buildConfig';
import { useUserWebSocketState } from '../../core/socket/useUserWebSocketState';
import { row } from '../../i18n/direction';
import { panelText } from '../../i18n/panelText';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { SettingsMenuRow } from '../../ui/settings/SettingsMenuRow';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { SettingsThemeToggle } from '../../ui/settings/SettingsThemeToggle';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { columnsRow, columnStyle } from './columns';
import { usePanel } from './usePanel';
import type { SettingsViewProps } from './usePanelSettings';

/** What everybody may use, and the door to the rest. */
export function SettingsOverview({ settings, columns }: SettingsViewProps) {
  const { adminUnlocked, storageReady } = usePanel();
  const style = columnStyle(columns);
  return (
    <>
      <View style={columnsRow()}>
        <SettingsSection style={style}>
          <SettingsThemeToggle />
        </SettingsSection>
        <SettingsSection style={style}>
          <SettingsMenuRow
            icon="admin-panel-settings"
            label={panelText('administration')}
            description={panelText(adminUnlocked ? 'administratorActive' : 'unlockDescription')}
            disabled={!storageReady || settings.pending}
            onPress={() => settings.open(adminUnlocked ? 'admin' : 'unlock')}
          />
        </SettingsSection>
      </View>
      <PanelStatus />
    </>
  );
}

function PanelStatus() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { connected } = useUserWebSocketState();
  const { status } = usePanel();
  return (
    <View style={styles.status}>
      {/* Without a home on the wall the panel does not even try to connect. */}
      {status === 'ready' ? (
        <View style={styles.connection}>
          <AppIcon
            name={connected ? 'wifi' : 'wifi-off'}
            size={18}
            color={connected ? theme.success : theme.warning}
          />
          <AppText style={styles.text}>
            {panelText(connected ? 'connected' : 'disconnected')}
          </AppText>
        </View>
      ) : null}
      <AppText style={styles.text}>{`${buildConfig.name} · ${buildConfig.version}`}</AppText>
      <AppText style={styles.text}>{panelText('info')}</AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    status: { alignItems: 'center', gap: space.tiny },
    connection: { flexDirection: row(), alignItems: 'center', gap: space.small },
    text: { fontSize: textSize.note, color: theme.textSecondary, textAlign: 'center' },
  });
