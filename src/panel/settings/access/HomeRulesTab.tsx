import { StyleSheet, View } from 'react-native';
import { sameID } from '../../../core/model/records';
import { homeAllowed, rulesForHome } from '../../../core/panel/policy';
import { textStart } from '../../../i18n/direction';
import { panelText } from '../../../i18n/panelText';
import { space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPickerInput } from '../../../ui/form/inputs/AppPickerInput';
import { SettingsSection } from '../../../ui/settings/SettingsSection';
import { AppText } from '../../../ui/text/AppText';
import { columnsRow, columnStyle } from '../columns';
import { SettingsNotice } from '../SettingsNotice';
import { choicesOf } from './choices';
import { HomesReading } from './HomesTab';
import { ReadingState } from './ReadingState';
import { CheckList, SelectionSection } from './SelectionSection';
import type { AccessTabProps } from './usePanelAccessDraft';

export function HomeRulesTab(props: AccessTabProps) {
  const { access, state } = props;
  const { draft, family, inspectedHomeID, legacy } = state;
  const retry = () => void access.retryHome();
  return (
    <>
      <HomeChoice {...props} />
      <ReadingState
        of={family}
        failure={family.state === 'permission' ? 'unavailable' : 'noConnection'}
        onRetry={retry}
      />
      {family.data ? (
        <>
          {homeAllowed(draft, inspectedHomeID) ? null : (
            <SettingsNotice warning icon="block" message={panelText('homeRevoked')} />
          )}
          <RoomsAndScenes {...props} />
          <SettingsNotice warning icon="warning-amber" message={panelText('sceneWarning')} />
          {legacy.state === 'error' ? (
            <ReadingState of={legacy} failure="legacyStorageError" onRetry={retry} />
          ) : null}
          <LegacyCameras {...props} />
        </>
      ) : null}
    </>
  );
}

function HomeChoice({ access, state }: AccessTabProps) {
  const styles = useThemedStyles(makeStyles);
  const { homes, inspectedHomeID, pending } = state;
  const known = homes.data ?? [];
  return (
    <SettingsSection title={panelText('homeRules')} contentStyle={styles.card}>
      <View style={styles.content}>
        <AppPickerInput
          data={known}
          selected={known.find(({ pk }) => sameID(pk, inspectedHomeID)) ?? null}
          setSelected={({ pk }) => void access.inspectHome(pk)}
          nameLabel="name"
          indexLabel="pk"
          iconName="home"
          placeholder={panelText('inspectHome')}
          disabled={pending || known.length === 0}
        />
        <AppText style={styles.text}>{panelText('homeRulesDescription')}</AppText>
        <HomesReading access={access} state={state} />
      </View>
    </SettingsSection>
  );
}

function RoomsAndScenes({ access, state, columns }: AccessTabProps) {
  const { draft, family, scenes, inspectedHomeID, pending } = state;
  const { roomMode, roomIDs, sceneMode, sceneIDs } = rulesForHome(draft, inspectedHomeID);
  const style = columnStyle(columns);
  return (
    <View style={columnsRow()}>
      <SelectionSection
        title="roomsTitle"
        mode={roomMode}
        onMode={(mode) => access.patchRule({ roomMode: mode })}
        notices={{ all: 'allRoomsDescription', selected: 'emptyRoomSelection' }}
        choices={choicesOf(family.data?.zones, roomIDs, 'missingRoom')}
        onToggle={(id) => access.toggleRule('roomIDs', id)}
        disabled={pending}
        style={style}
      />
      <SelectionSection
        title="scenes"
        mode={sceneMode}
        onMode={(mode) => access.patchRule({ sceneMode: mode })}
        notices={{ all: 'allScenesDescription', selected: 'emptySceneSelection' }}
        choices={choicesOf(scenes.data, sceneIDs, 'missingScene')}
        onToggle={(id) => access.toggleRule('sceneIDs', id)}
        disabled={pending}
        style={style}
      >
        <ReadingState
          of={scenes}
          failure={scenes.state === 'permission' ? 'permission' : 'sceneUnavailable'}
          onRetry={() => void access.retryHome()}
        />
      </SelectionSection>
    </View>
  );
}

function LegacyCameras({ access, state: { legacy, legacyKeys, pending } }: AccessTabProps) {
  if (!legacy.data?.length) return null;
  return (
    <SettingsSection title={panelText('legacy')}>
      <View style={styles.content}>
        <SettingsNotice message={panelText('legacyWarning')} />
        <CheckList
          choices={legacy.data.map(({ sourceKey, name }) => ({
            id: sourceKey,
            label: name,
            isChosen: legacyKeys.includes(sourceKey),
          }))}
          onToggle={access.toggleLegacy}
          disabled={pending}
        />
      </View>
    </SettingsSection>
  );
}

const styles = StyleSheet.create({
  content: { padding: space.medium, gap: space.small },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    // The open list of homes reaches beyond it.
    card: { overflow: 'visible' },
    content: { paddingHorizontal: space.medium, paddingBottom: space.medium, gap: space.small },
    text: { fontSize: textSize.note, color: theme.textSecondary, textAlign: textStart() },
  });
