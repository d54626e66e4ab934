import { StyleSheet, View } from 'react-native';
import { PANEL_FEATURES, type PanelFeature } from '../../../core/panel/types';
import { row, textStart } from '../../../i18n/direction';
import { panelText } from '../../../i18n/panelText';
import { space } from '../../../theme/measures';
import { AppSwitch } from '../../../ui/buttons/AppSwitch';
import { SettingsSection } from '../../../ui/settings/SettingsSection';
import { AppIcon, type IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { SettingsNotice } from '../SettingsNotice';
import { usePanel } from '../usePanel';
import type { AccessTabProps } from './usePanelAccessDraft';

const ICONS: Readonly<Record<PanelFeature, IconName>> = {
  devices: 'lightbulb-outline',
  scenes: 'wb-incandescent',
  voice: 'mic',
  music: 'music-note',
  cameras: 'videocam',
};

export function FeaturesTab({ access, state }: AccessTabProps) {
  const { voiceEntitled } = usePanel();
  const { draft, pending } = state;
  return (
    <>
      <SettingsSection title={panelText('features')}>
        {PANEL_FEATURES.map((feature) => {
          const label = panelText(`feature_${feature}`);
          return (
            <View key={feature} style={[styles.row, { flexDirection: row() }]}>
              <AppIcon name={ICONS[feature]} size={20} />
              <AppText aria-hidden style={[styles.label, { textAlign: textStart() }]}>
                {label}
              </AppText>
              <AppSwitch
                accessibilityLabel={label}
                value={draft.features[feature]}
                disabled={pending}
                onPress={(isOn) => access.setFeature(feature, isOn)}
              />
            </View>
          );
        })}
      </SettingsSection>
      <SettingsNotice message={panelText(voiceEntitled ? 'voiceAvailable' : 'voiceUnavailable')} />
      {draft.features.voice ? (
        <SettingsNotice warning icon="warning-amber" message={panelText('voiceWarning')} />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 56, paddingHorizontal: 14, alignItems: 'center', gap: space.medium },
  label: { flex: 1 },
});
