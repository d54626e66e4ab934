import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import type { Selection } from '../../../core/panel/types';
import { panelText, type PanelTextKey } from '../../../i18n/panelText';
import { space } from '../../../theme/measures';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { AppCheckBox } from '../../../ui/form/inputs/AppCheckBox';
import { SettingsSection } from '../../../ui/settings/SettingsSection';
import { SettingsNotice } from '../SettingsNotice';
import type { Choice } from './choices';

interface Props {
  title: PanelTextKey;
  mode: Selection;
  onMode: (mode: Selection) => void;
  /** What each of the two means for what is added to the home later. */
  notices: Readonly<Record<Selection, PanelTextKey>>;
  choices: readonly Choice[];
  onToggle: (id: string) => void;
  disabled: boolean;
  style?: StyleProp<ViewStyle>;
  /** How reading the choices goes. */
  children?: ReactNode;
}

/** Everything, also what comes later, or only what is ticked. */
export function SelectionSection({
  title,
  mode,
  onMode,
  notices,
  choices,
  onToggle,
  disabled,
  style,
  children,
}: Props) {
  return (
    <SettingsSection title={panelText(title)} style={style}>
      <View style={styles.content}>
        <AppSegmented
          accessibilityLabel={panelText(title)}
          value={mode}
          onChange={onMode}
          disabled={disabled}
          options={[
            { value: 'all', label: panelText('all') },
            { value: 'selected', label: panelText('selected') },
          ]}
        />
        <SettingsNotice message={panelText(notices[mode])} />
        {mode === 'selected' ? (
          <CheckList choices={choices} onToggle={onToggle} disabled={disabled} />
        ) : null}
        {children}
      </View>
    </SettingsSection>
  );
}

type CheckListProps = Pick<Props, 'choices' | 'onToggle' | 'disabled'>;

export function CheckList({ choices, onToggle, disabled }: CheckListProps) {
  return choices.map(({ id, label, isChosen }) => (
    <AppCheckBox
      key={id}
      title={label}
      checked={isChosen}
      disabled={disabled}
      onPress={() => onToggle(id)}
    />
  ));
}

const styles = StyleSheet.create({
  content: { padding: space.medium, gap: space.small },
});
