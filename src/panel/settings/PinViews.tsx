import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { textStart } from '../../i18n/direction';
import { panelText, type PanelTextKey } from '../../i18n/panelText';
import { space } from '../../theme/measures';
import { AppText } from '../../ui/text/AppText';
import { PanelPINForm } from './PanelPINForm';
import { goTo } from './settingsPlace';
import type { SettingsViewProps } from './usePanelSettings';

export function UnlockView({ settings }: SettingsViewProps) {
  return (
    <PinView text="unlockDescription">
      <PanelPINForm onSuccess={() => goTo('admin')} onPendingChange={settings.reportPending} />
    </PinView>
  );
}

export function ChangePinView({ settings }: SettingsViewProps) {
  return (
    <PinView text="changePinDescription">
      <PanelPINForm
        change
        onSuccess={() => goTo('overview', 'pinSaved')}
        onPendingChange={settings.reportPending}
      />
    </PinView>
  );
}

function PinView({ text, children }: { text: PanelTextKey; children: ReactNode }) {
  return (
    <View style={styles.form}>
      <AppText style={{ textAlign: textStart() }}>{panelText(text)}</AppText>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: space.medium },
});
