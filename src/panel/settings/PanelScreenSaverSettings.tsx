import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { useStore } from '../../core/shapes/useStore';
import { localizeDigits } from '../../i18n/digits';
import { textStart } from '../../i18n/direction';
import { panelText } from '../../i18n/panelText';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppPickerInput } from '../../ui/form/inputs/AppPickerInput';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppText } from '../../ui/text/AppText';
import {
  panelScreenSaverPreferences,
  SCREEN_SAVER_MINUTES,
} from '../display/screenSaverPreferences';
import { SettingsNotice } from './SettingsNotice';
import { usePanel } from './usePanel';
import { usePanelAdminActions } from './usePanelAdminActions';

interface Props {
  onSaved: () => void;
  onStateChange: (state: { dirty: boolean; pending: boolean }) => void;
}

/** After how many idle minutes the panel falls asleep. */
export function PanelScreenSaverSettings({ onSaved, onStateChange }: Props) {
  const styles = useThemedStyles(makeStyles);
  const panel = usePanel();
  const { run, pending, error, clearError } = usePanelAdminActions();
  // The start-up run has read them.
  const stored = useStore(panelScreenSaverPreferences);
  const [minutes, setMinutes] = useState(stored.timeoutMinutes);
  const dirty = minutes !== stored.timeoutMinutes;
  useEffect(() => onStateChange({ dirty, pending }), [dirty, pending, onStateChange]);

  const choices = SCREEN_SAVER_MINUTES.map((choice) => ({
    minutes: choice,
    label: panelText('screenSaverMinutes', { minutes: localizeDigits(choice) }),
  }));

  async function save() {
    const saved = await run(() => {
      const owner = panelRuntime.captureAdmin();
      const isCurrent = () => {
        const { foreground, sleeping } = panelRuntime.getSnapshot();
        return panelRuntime.owns(owner, true) && foreground && !sleeping;
      };
      return panelScreenSaverPreferences.save(minutes, { isCurrent });
    }, 'screenSaverSaveError');
    if (saved.ok) onSaved();
  }

  return (
    <View style={styles.page}>
      <AppText style={styles.text}>{panelText('screenSaverDescription')}</AppText>
      <SettingsSection title={panelText('screenSaverTimeout')}>
        <View style={styles.choice}>
          <AppPickerInput
            data={choices}
            selected={choices.find((choice) => choice.minutes === minutes)}
            setSelected={(choice) => {
              panel.activity();
              clearError();
              setMinutes(choice.minutes);
            }}
            nameLabel="label"
            indexLabel="minutes"
            placeholder={panelText('screenSaverTimeout')}
            disabled={pending}
          />
          <AppText style={[styles.text, styles.note]}>
            {panelText('screenSaverTimeoutDescription')}
          </AppText>
        </View>
      </SettingsSection>
      {stored.error && !error ? (
        <SettingsNotice warning message={panelText('screenSaverLoadError')} />
      ) : null}
      {error ? <AppRequestState compact state="error" message={error} /> : null}
      <AppButton
        title={panelText('saveScreenSaver')}
        loading={pending}
        disabled={!dirty && !stored.error}
        onPress={() => void save()}
      />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    page: { width: '100%', gap: space.large },
    choice: { paddingHorizontal: space.tiny, paddingBottom: space.medium },
    // In line with the words of the picker.
    note: { paddingHorizontal: 11 },
    text: {
      fontSize: textSize.note,
      lineHeight: 20,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
  });
