import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { sceneApi } from '../../core/api/endpoints/sceneApi';
import { unlessDone } from '../../core/api/lostReply';
import { useWrite } from '../../core/api/useWrite';
import { liveHome } from '../../core/family/liveHome';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { routes } from '../../core/routes';
import { useStore } from '../../core/shapes/useStore';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { useCanOpen } from '../../core/useCanOpen';
import { row, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { elevation, font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppSwitch } from '../../ui/buttons/AppSwitch';
import { AppActionSheet } from '../../ui/dialogs/AppActionSheet';
import { AppAlert2B } from '../../ui/dialogs/alerts';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { findScene } from '../findScene';
import { hasTriggers, type Scene } from '../model/scene';
import { sceneRecords, useScene } from '../sceneRecords';
import { createSceneRun, runScene } from './createSceneRun';
import { SceneRunButton } from './SceneRunButton';
import { SceneSummary } from './SceneSummary';

interface Props {
  pk: ResourceId;
  /** Offers to edit and to delete it. */
  canEdit?: boolean;
  /** A wall panel neither switches nor changes scenes. */
  runOnly?: boolean;
  onDeleted?: () => void;
  /** The scene was run, and nothing happened: others may have changed the list. */
  onSilent?: () => void;
}

export function SceneListItem({ pk, ...rest }: Props) {
  const scene = useScene(pk);
  // A list may hand this very card to another scene: nothing of the first one may remain.
  return scene && <SceneCard key={pk} scene={scene} {...rest} />;
}

function SceneCard({
  scene,
  canEdit = false,
  runOnly = false,
  onDeleted,
  onSilent,
}: Omit<Props, 'pk'> & { scene: Scene }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const run = useSceneRun(scene, onSilent);
  const automatic = useAutomaticRun(scene);
  const deletion = useWrite(deleteForSure, {
    action: i18n.t('confirm.deleteSceneTitle'),
    name: scene.name,
  });
  const { isOn } = automatic;
  const large = useLargeText();

  async function deleteScene(): Promise<void> {
    const reply = await deletion.request(scene);
    if (reply.ok) onDeleted?.();
  }

  const failure = automatic.errorMessage ?? deletion.errorMessage ?? run.errorMessage;
  return (
    <View {...groupProps('group', scene.name)} style={styles.card}>
      <View style={styles.header}>
        <View
          style={[styles.dot, { backgroundColor: isOn ? theme.accent : theme.textSecondary }]}
        />
        <AppText
          role="heading"
          aria-level={2}
          numberOfLines={large ? undefined : 1}
          style={styles.name}
        >
          {scene.name}
        </AppText>
        {canEdit ? (
          <SceneMenu
            scene={scene}
            isDeleting={deletion.loading}
            onDelete={() => void deleteScene()}
          />
        ) : null}
      </View>
      <View>
        <SceneSummary scene={scene} isOn={isOn} />
        {run.status === 'sent' ? (
          // Lies over the card, so that the list does not jump when the message comes and goes.
          <View role="status" aria-live="polite" style={styles.sent}>
            <AppText style={styles.sentText}>{i18n.t('scenes.manualRunSent')}</AppText>
          </View>
        ) : null}
      </View>
      <View style={styles.divider} />
      <View style={styles.controls}>
        {runOnly ? null : (
          <View style={styles.automatic}>
            <AppText style={[styles.label, isOn && { color: theme.accent }]}>
              {i18n.t('scenes.autoRun')}
            </AppText>
            <AppSwitch
              accessibilityLabel={i18n.t('scenes.autoRun')}
              value={isOn}
              disabled={!hasTriggers(scene)}
              loading={automatic.loading}
              onPress={(value) => void automatic.onToggleActive(value)}
            />
          </View>
        )}
        <SceneRunButton status={run.status} onPress={() => void run.launchScene(scene)} />
      </View>
      <AppErrorMessage error={failure} visible={Boolean(failure)} style={styles.error} />
    </View>
  );
}

/** A lost reply is looked up in the list of scenes. */
const deleteForSure = async ({ pk, familyPK }: Scene) =>
  unlessDone(
    await sceneApi.deleteScene(pk),
    () =>
      findScene(
        (page) => sceneApi.getSceneList(familyPK ?? '', page),
        (it) => sameID(it.pk, pk),
      ),
    (now) => (now.ok && now.data === null ? {} : undefined),
  );

function useSceneRun({ name }: Scene, onSilent?: () => void) {
  const runOverSocket = (scene: Scene) =>
    runScene(scene, {
      socket: UserWebsocket.getInstance(),
      home: liveHome,
      panel: panelRuntime,
      onSilent() {
        liveHome.doubt();
        onSilent?.();
      },
    });
  const { request, errorMessage } = useWrite(runOverSocket, {
    action: i18n.t('scenes.manualRun'),
    name,
  });
  const [run] = useState(() => createSceneRun(request));
  return { status: useStore(run), errorMessage, launchScene: run.launchScene };
}

/** The switch shows at once what was asked, and in the end what the service has. */
function useAutomaticRun({ pk, name, isActive }: Scene) {
  const { request, reset, loading, errorMessage } = useWrite(sceneApi.toggleScene, {
    action: i18n.t('scenes.autoRun'),
    name,
  });
  const [asked, setAsked] = useState(isActive);

  async function onToggleActive(value: boolean): Promise<void> {
    const known = sceneRecords.get(pk);
    setAsked(value);
    const reply = await request(pk, value);
    const latest = sceneRecords.get(pk);
    // What was told meanwhile is the newer news: someone else may have switched it back.
    if (reply.ok && latest === known) sceneRecords.setActive(pk, value);
    // Only the reply was lost: the service has told that it is done.
    if (!reply.ok && latest?.isActive === value) reset();
  }
  return { isOn: loading ? asked : isActive, loading, errorMessage, onToggleActive };
}

interface MenuProps {
  scene: Scene;
  isDeleting: boolean;
  onDelete: () => void;
}

function SceneMenu({ scene, isDeleting, onDelete }: MenuProps) {
  const { theme } = useActiveTheme();
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  const [isOpen, setOpen] = useState(false);
  const edit = {
    label: i18n.t('scenes.itemMenuEdit'),
    onPress: () => navigation.navigate(routes.SCENE_BUILDER, { scenePK: scene.pk }),
  };
  return (
    <>
      <AppIconButton
        name="more-vert"
        size={20}
        color={theme.textSecondary}
        busy={isDeleting}
        accessibilityLabel={i18n.t('scenes.itemMenuTitle')}
        onPress={() => setOpen(true)}
      />
      <AppActionSheet
        visible={isOpen}
        onClose={() => setOpen(false)}
        title={scene.name}
        cancelLabel={i18n.t('scenes.itemMenuCancel')}
        actions={[
          ...(canOpen(routes.SCENE_BUILDER) ? [edit] : []),
          {
            label: i18n.t('scenes.itemMenuDelete'),
            destructive: true,
            onPress: () =>
              void AppAlert2B(
                i18n.t('confirm.deleteSceneTitle'),
                i18n.t('confirm.deleteScene'),
                onDelete,
              ),
          },
        ]}
      />
    </>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      flexGrow: 1,
      padding: space.medium,
      paddingTop: space.tiny,
      gap: space.small,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    header: { minHeight: 44, flexDirection: row(), alignItems: 'center', gap: space.small },
    dot: { width: 8, height: 8, borderRadius: 4 },
    name: { flex: 1, fontFamily: font.bold, textAlign: textStart() },
    divider: { height: StyleSheet.hairlineWidth, backgroundColor: theme.divider },
    controls: {
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: space.small,
    },
    automatic: { flexDirection: row(), alignItems: 'center', gap: space.small },
    label: { fontSize: textSize.note, color: theme.textSecondary },
    sent: {
      ...StyleSheet.absoluteFill,
      padding: space.small,
      borderRadius: radius.medium,
      justifyContent: 'center',
      backgroundColor: theme.background,
    },
    sentText: { fontSize: textSize.small, textAlign: 'center' },
    error: { marginTop: 0, paddingHorizontal: 0, textAlign: textStart() },
  });
