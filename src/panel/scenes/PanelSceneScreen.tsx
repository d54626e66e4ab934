/*
 * Frames the scenes of the selected home with a header, or says that there is no home. The pk is
 * also the key of the list, so another home gets a new list with a store of its own, not the
 * scenes of the last one.
 */
import { useWindowDimensions } from 'react-native';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import { i18n } from '../../i18n/i18n';
import { MissingHome } from '../../scenes/MissingHome';
import { sceneGridLayout } from '../../ui/lists/responsiveGridLayout';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { PanelSceneList } from './PanelSceneList';

export function PanelSceneScreen() {
  const familyPK = useSelectedFamily((family) => family?.pk);
  const { contentWidth } = sceneGridLayout(useWindowDimensions().width);
  return (
    <AppScreen>
      <AppHeader title={i18n.t('scenes.sceneScreen')} style={{ maxWidth: contentWidth }} />
      {familyPK === undefined ? (
        <MissingHome />
      ) : (
        <PanelSceneList key={familyPK} familyPK={familyPK} />
      )}
    </AppScreen>
  );
}
