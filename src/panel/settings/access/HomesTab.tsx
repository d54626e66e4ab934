import { panelText } from '../../../i18n/panelText';
import { SettingsNotice } from '../SettingsNotice';
import { choicesOf } from './choices';
import { ReadingState } from './ReadingState';
import { SelectionSection } from './SelectionSection';
import type { AccessTabProps } from './usePanelAccessDraft';

export function HomesTab({ access, state }: AccessTabProps) {
  const { draft, homes, pending } = state;
  return (
    <SelectionSection
      title="homes"
      mode={draft.homeMode}
      onMode={access.setHomeMode}
      notices={{ all: 'allHomesDescription', selected: 'emptyHomeSelection' }}
      choices={choicesOf(homes.data, draft.homeIDs, 'missingHome')}
      onToggle={access.toggleHome}
      disabled={pending}
    >
      <HomesReading access={access} state={state} />
    </SelectionSection>
  );
}

/** How reading the account's homes goes, or that there are none. */
export function HomesReading({ access, state: { homes } }: Omit<AccessTabProps, 'columns'>) {
  if (homes.data?.length === 0) return <SettingsNotice message={panelText('noHomes')} />;
  return <ReadingState of={homes} failure="noConnection" onRetry={() => void access.loadHomes()} />;
}
