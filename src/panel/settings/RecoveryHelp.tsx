import { useState } from 'react';
import { panelText } from '../../i18n/panelText';
import { SettingsMenuRow } from '../../ui/settings/SettingsMenuRow';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { SettingsNotice } from './SettingsNotice';

/** What is left to do when nobody can unlock the panel. */
export function RecoveryHelp() {
  const [isShown, setShown] = useState(false);
  return (
    <>
      <SettingsSection>
        <SettingsMenuRow
          icon="help-outline"
          label={panelText(isShown ? 'hideRecovery' : 'recoveryHelp')}
          onPress={() => setShown(!isShown)}
        />
      </SettingsSection>
      {isShown ? <SettingsNotice icon="help-outline" message={panelText('recovery')} /> : null}
    </>
  );
}
