import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { sceneApi } from '../../core/api/endpoints/sceneApi';
import { liveHome } from '../../core/family/liveHome';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import type { ResourceId } from '../../core/model/types';
import { useStore } from '../../core/shapes/useStore';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppSwitch } from '../../ui/buttons/AppSwitch';
import { showAppMessage } from '../../ui/dialogs/flash';
import { AppTextInput } from '../../ui/form/inputs/AppTextInput';
import { useUnsavedChanges } from '../../ui/form/useUnsavedChanges';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AboveKeyboard } from '../../ui/surface/AboveKeyboard';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { isSceneActionCapable, isSceneConditionCapable } from '../editors/sceneEditors';
import { channelsOfDraft, MAX_ACTIONS, MAX_TRIGGERS } from '../model/sceneDraft';
import { tooManyActions, tooManyTriggers, validate } from '../model/sceneIssues';
import { findSceneTargets, registrationsOf } from '../model/sceneTargets';
import { scenePresentationStore } from '../scenePresentationStore';
import { sceneRecords, useScene } from '../sceneRecords';
import { BlockCard } from './BlockCard';
import { isDirty, type SceneEditor } from './createSceneEditor';
import { createSceneSaver } from './createSceneSaver';
import { ActionRow, TriggerRow } from './sceneRows';
import { SceneSaveFooter } from './SceneSaveFooter';
import { SceneSheets } from './sheets/SceneSheets';

interface Props {
  editor: SceneEditor;
  familyPK: ResourceId;
}

export function SceneBuilder({ editor, familyPK }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const draft = useStore(editor, (state) => state.draft);
  const saved = useStore(editor, (state) => state.saved);
  const targets = useSelectedFamily((family) => findSceneTargets(family, channelsOfDraft(draft)));
  const { saver, saving, save, finish } = useSaving({ editor, familyPK });
  useSwitchedElsewhere(editor);
  const issues = validate(draft, targets, saved);
  const { name, description, active, triggers, actions } = draft;
  const isLocked = saving.phase !== null || saving.outcome !== null || !!saving.rival?.mine;
  const parts = { editor, targets, disabled: isLocked };

  return (
    <AboveKeyboard>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
        contentContainerStyle={styles.column}
      >
        <NoDevices />
        <View style={styles.automatic}>
          <View style={styles.texts}>
            <AppText style={styles.label}>{i18n.t('sceneBuilder.activeLabel')}</AppText>
            <AppText style={styles.hint}>{i18n.t('sceneBuilder.activeHint')}</AppText>
          </View>
          <AppSwitch
            accessibilityLabel={i18n.t('sceneBuilder.activeLabel')}
            accessibilityHint={i18n.t('sceneBuilder.activeHint')}
            value={active}
            disabled={isLocked}
            onPress={(next) => editor.edit({ active: next })}
          />
        </View>
        <View>
          <AppTextInput
            label={i18n.t('sceneBuilder.nameLabel')}
            placeholder={i18n.t('sceneBuilder.namePlaceholder')}
            value={name}
            editable={!isLocked}
            onChangeText={(text) => editor.edit({ name: text })}
          />
          <AppTextInput
            label={i18n.t('sceneBuilder.descriptionLabel')}
            placeholder={i18n.t('sceneBuilder.descriptionPlaceholder')}
            value={description}
            editable={!isLocked}
            onChangeText={(text) => editor.edit({ description: text })}
          />
        </View>
        <BlockCard
          title={i18n.t('sceneBuilder.whenTitle')}
          subtitle={i18n.t('sceneBuilder.whenSubtitle')}
          accent={theme.accent}
          emptyText={i18n.t('sceneBuilder.emptyTriggers')}
          addLabel={i18n.t('sceneBuilder.addTrigger')}
          disabled={isLocked}
          onAdd={() => {
            if (triggers.length < MAX_TRIGGERS) editor.open({ kind: 'triggerType' });
            else showAppMessage({ message: tooManyTriggers(), type: 'warning' });
          }}
        >
          {triggers.map((trigger) => (
            <TriggerRow key={trigger.id} trigger={trigger} {...parts} />
          ))}
        </BlockCard>
        <BlockCard
          title={i18n.t('sceneBuilder.thenTitle')}
          subtitle={i18n.t('sceneBuilder.thenSubtitle')}
          accent={theme.accentSecondary}
          emptyText={i18n.t('sceneBuilder.emptyActions')}
          addLabel={i18n.t('sceneBuilder.addAction')}
          disabled={isLocked}
          onAdd={() => {
            if (actions.length < MAX_ACTIONS) editor.open({ kind: 'deviceList', slot: 'actions' });
            else showAppMessage({ message: tooManyActions(), type: 'warning' });
          }}
        >
          {actions.map((action) => (
            <ActionRow key={action.id} action={action} {...parts} />
          ))}
        </BlockCard>
        <Issues issues={issues} />
      </ScrollView>
      <SceneSaveFooter
        issue={issues[0]}
        saving={saving}
        onSave={() => void save(saver.save)}
        onSaveOver={() => void save(saver.saveOver)}
        onCompare={saver.compare}
        onKeepOther={saver.keepOther}
        onFinish={finish}
      />
      <SceneSheets editor={editor} />
    </AboveKeyboard>
  );
}

/** Saves, tells how that went, and leaves the screen when all is done. */
function useSaving({ editor, familyPK }: Props) {
  const navigation = useNavigation();
  const [saver] = useState(() =>
    createSceneSaver({
      editor,
      familyPK,
      home: liveHome,
      api: sceneApi,
      records: sceneRecords,
      presentations: scenePresentationStore,
    }),
  );
  useEffect(() => saver.start(), [saver]);
  const saving = useStore(saver);
  const dirty = useStore(editor, isDirty);
  const { allowNextNavigation } = useUnsavedChanges({ dirty, submitting: saving.phase !== null });

  function finish() {
    allowNextNavigation();
    navigation.goBack();
  }

  async function save(task: () => Promise<boolean>) {
    // Why a save failed is told beside its button.
    if (!(await task())) return;
    showAppMessage({ message: i18n.t('sceneBuilder.sceneSaved'), type: 'success' });
    finish();
  }
  return { saver, saving, save, finish };
}

/** The automatic run can be switched from a card of another phone while the scene is edited here. */
function useSwitchedElsewhere(editor: SceneEditor): void {
  const pk = useStore(editor, ({ scene }) => scene?.pk ?? '');
  const isActive = useScene(pk)?.isActive;
  useEffect(() => {
    if (isActive !== undefined) editor.followActive(isActive);
  }, [editor, isActive]);
}

function NoDevices() {
  const hasDevices = useSelectedFamily((family) =>
    registrationsOf(family).some(
      (registration) => isSceneActionCapable(registration) || isSceneConditionCapable(registration),
    ),
  );
  if (hasDevices) return null;
  return (
    <AppRequestState compact state="empty" message={i18n.t('requestState.sceneDevicesEmpty')} />
  );
}

/** What is still missing before the scene can be saved. */
function Issues({ issues }: { issues: readonly string[] }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  if (issues.length === 0) return null;
  return (
    <View style={styles.issues}>
      <AppText style={styles.issuesTitle}>{i18n.t('sceneBuilder.issuesFound')}</AppText>
      {issues.map((issue) => (
        <View key={issue} style={styles.issue}>
          <AppIcon name="close" size={14} color={theme.danger} />
          <AppText style={styles.issueText}>{issue}</AppText>
        </View>
      ))}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    scroll: { width: '100%' },
    column: {
      width: '100%',
      maxWidth: 760,
      alignSelf: 'center',
      paddingHorizontal: space.screen,
      paddingBottom: space.large,
      gap: space.medium,
    },
    automatic: { flexDirection: row(), alignItems: 'center', gap: space.medium },
    texts: { flex: 1 },
    label: { lineHeight: 24, fontFamily: font.bold },
    hint: { fontSize: textSize.note, lineHeight: 20, color: theme.textSecondary },
    issues: {
      padding: space.medium,
      gap: space.tiny,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.medium,
    },
    issuesTitle: { lineHeight: 24, fontFamily: font.bold },
    issue: { flexDirection: row(), alignItems: 'center', gap: space.small },
    issueText: { flex: 1, fontSize: textSize.note, lineHeight: 20 },
  });
