import { type ComponentType, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { textStart } from '../../../i18n/direction';
import { panelText, type PanelTextKey } from '../../../i18n/panelText';
import { space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppButton } from '../../../ui/buttons/AppButton';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { AppRequestState } from '../../../ui/state/AppRequestState';
import { AppText } from '../../../ui/text/AppText';
import type { Columns } from '../columns';
import { FeaturesTab } from './FeaturesTab';
import { HomeRulesTab } from './HomeRulesTab';
import { HomesTab } from './HomesTab';
import { type AccessTabProps, usePanelAccessDraft } from './usePanelAccessDraft';

type TabName = 'homes' | 'features' | 'rules';

const TABS: Readonly<
  Record<TabName, { title: PanelTextKey; Content: ComponentType<AccessTabProps> }>
> = {
  homes: { title: 'homesTab', Content: HomesTab },
  features: { title: 'featuresTab', Content: FeaturesTab },
  rules: { title: 'rulesTab', Content: HomeRulesTab },
};
const TAB_NAMES: readonly TabName[] = ['homes', 'features', 'rules'];

interface Props {
  columns?: Columns;
  /** Heard also when the editor is gone: new rules build the signed-in part anew. */
  onSaved: () => void;
  onStateChange: (state: { dirty: boolean; pending: boolean }) => void;
}

/** What the panel may show: its homes, its features, and the rooms and scenes of each home. */
export function PanelAccessSettings({ columns = 1, onSaved, onStateChange }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { access, state } = usePanelAccessDraft({ onSaved });
  const { dirty, canSave, pending, saveError } = state;
  const [tab, setTab] = useState<TabName>('homes');
  const { Content } = TABS[tab];
  useEffect(() => onStateChange({ dirty, pending }), [dirty, pending, onStateChange]);
  return (
    <View style={styles.page}>
      <AppText style={styles.text}>{panelText('accessDescription')}</AppText>
      <AppSegmented
        accessibilityLabel={panelText('access')}
        value={tab}
        onChange={setTab}
        disabled={pending}
        options={TAB_NAMES.map((name) => ({ value: name, label: panelText(TABS[name].title) }))}
        style={styles.tabs}
      />
      <Content access={access} state={state} columns={columns} />
      <View>
        {saveError ? (
          <AppRequestState
            compact
            state="error"
            title={panelText('accessNotSaved')}
            message={panelText(saveError)}
          />
        ) : null}
        <AppButton
          title={panelText('saveAccess')}
          loading={pending}
          disabled={!canSave}
          onPress={() => void access.save()}
        />
        <AppText style={styles.text}>{panelText('saveAccessDescription')}</AppText>
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    page: { width: '100%', gap: space.large },
    tabs: { backgroundColor: theme.surface },
    text: { fontSize: textSize.note, color: theme.textSecondary, textAlign: textStart() },
  });
