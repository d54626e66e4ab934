import { useEffect } from 'react';
import { familyApi } from '../core/api/endpoints/familyApi';
import { useApiResource } from '../core/api/useApiResource';
import { useSelectedFamily } from '../core/family/SelectedFamilyProvider';
import { isValidFamilyList } from '../core/model/validate';
import { AppScreen } from '../ui/surface/AppScreen';
import { AppText } from '../ui/text/AppText';

export function HomeScreen() {
  const { selectedFamily, familySelectionInitialized, loadFamily } = useSelectedFamily();
  const { data: families, request } = useApiResource(familyApi.getFamilyList, {
    validate: isValidFamilyList,
  });
  useEffect(() => void request(), [request]);
  const first = familySelectionInitialized && !selectedFamily ? families?.[0] : undefined;
  useEffect(() => void (first && loadFamily(first)), [first, loadFamily]);
  return (
    <AppScreen loading={!selectedFamily}>
      <AppText>{selectedFamily?.name}</AppText>
      {selectedFamily?.zones.map((zone) => (
        <AppText key={zone.pk}>{zone.name}</AppText>
      ))}
    </AppScreen>
  );
}
