import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import { routes } from '../../core/routes';
import { useFamilyOperations } from '../../core/selection/SelectedFamilyProvider';
import { useCanOpen } from '../../core/useCanOpen';
import { i18n } from '../../i18n/i18n';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { sceneGridLayout } from '../../ui/lists/responsiveGridLayout';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { MissingHome } from '../MissingHome';
import { SceneList } from './SceneList';

export function SceneScreen() {
  const { refreshSelectedFamily } = useFamilyOperations();
  useFocusEffect(useCallback(() => void refreshSelectedFamily(), [refreshSelectedFamily]));
  const home = useSelectedFamily(
    (family) => family && { pk: family.pk, canEdit: family.permission?.edit === true },
  );
  const { contentWidth } = sceneGridLayout(useWindowDimensions().width);
  return (
    <AppScreen>
      <AppHeader
        title={i18n.t('scenes.sceneScreen')}
        right={home?.canEdit ? <AddButton /> : null}
        style={{ maxWidth: contentWidth }}
      />
      {home?.canEdit ? <SceneList key={home.pk} familyPK={home.pk} /> : null}
      {home && !home.canEdit ? (
        <AppRequestState state="permission" message={i18n.t('scenes.adminOnly')} />
      ) : null}
      {home ? null : <MissingHome />}
    </AppScreen>
  );
}

function AddButton() {
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  if (!canOpen(routes.SCENE_BUILDER)) return null;
  return (
    <AppIconButton
      name="add"
      accessibilityLabel={i18n.t('scenes.sceneCreate')}
      onPress={() => navigation.navigate(routes.SCENE_BUILDER, { scenePK: null })}
    />
  );
}
