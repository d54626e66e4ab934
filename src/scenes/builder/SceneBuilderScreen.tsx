import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { type RouteParams, routes } from '../../core/routes';
import { useStore } from '../../core/shapes/useStore';
import { useOwnHome } from '../../home/useOwnHome';
import { i18n } from '../../i18n/i18n';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { MissingHome } from '../MissingHome';
import { sceneRecords } from '../sceneRecords';
import type { SceneEditor } from './createSceneEditor';
import { SceneBuilder } from './SceneBuilder';
import { useSceneEditor } from './useSceneEditor';

/** Makes a scene, or changes a listed one. */
export function SceneBuilderScreen() {
  useOwnHome();
  const { params } = useRoute<RouteProp<RouteParams, 'SceneBuilder'>>();
  // An address holds no null: after a reload of the page it is missing.
  const pk = params?.scenePK ?? null;
  const [scene] = useState(() => (pk === null ? null : sceneRecords.get(pk)));
  const { editor, failed, retry } = useSceneEditor(scene);
  const home = useSelectedFamily(
    (family) => family && { pk: family.pk, canEdit: family.permission?.edit === true },
  );
  // The scene belongs to this home, whichever one is chosen later.
  const [familyPK, setFamilyPK] = useState<ResourceId | null>(scene?.familyPK ?? null);
  if (home && familyPK === null) setFamilyPK(home.pk);

  function content(): ReactNode {
    if (!home) return <MissingHome />;
    if (familyPK === null) return null;
    if (!home.canEdit || !sameID(home.pk, familyPK)) return <AppRequestState state="permission" />;
    if (failed) return <AppRequestState state="error" onRetry={retry} />;
    return editor && <SceneBuilder editor={editor} familyPK={familyPK} />;
  }

  if (pk !== null && !scene) return <BackToScenes />;
  return (
    <AppScreen>
      {editor ? <EditorHeader editor={editor} /> : <Header isStored />}
      {content()}
    </AppScreen>
  );
}

/** A new scene is a stored one as soon as the service has it, also after half a save. */
function EditorHeader({ editor }: { editor: SceneEditor }) {
  return <Header isStored={useStore(editor, ({ scene }) => scene !== null)} />;
}

function Header({ isStored }: { isStored: boolean }) {
  const title = i18n.t(isStored ? 'sceneBuilder.editTitle' : 'sceneBuilder.createTitle');
  return <AppHeader back title={title} style={styles.header} />;
}

/** A scene is known once it was listed: after a reload of the page the list opens in its place. */
function BackToScenes() {
  const navigation = useNavigation();
  useEffect(() => {
    const tabs = { name: routes.TABS, state: { routes: [{ name: routes.SCENES }] } };
    navigation.reset({ index: 0, routes: [tabs] });
  }, [navigation]);
  return <AppScreen />;
}

// On a wide screen the header stands above the column of the content, and is no wider.
const styles = StyleSheet.create({ header: { maxWidth: 760, alignSelf: 'center' } });
