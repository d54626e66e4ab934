import { StyleSheet } from 'react-native';
import { useSelectedFamily } from '../../../core/family/useLiveHome';
import type { Registration, ResourceId } from '../../../core/model/types';
import { deviceTypeOf } from '../../../devices/host/deviceTypes';
import { i18n } from '../../../i18n/i18n';
import { space } from '../../../theme/measures';
import { groupProps } from '../../../ui/accessibility/groupProps';
import { showAppMessage } from '../../../ui/dialogs/flash';
import { AppFlatList } from '../../../ui/lists/AppFlatList';
import { AppText } from '../../../ui/text/AppText';
import { isSceneActionCapable, isSceneConditionCapable } from '../../editors/sceneEditors';
import { registrationsOf } from '../../model/sceneTargets';
import type { Slot } from '../createSceneEditor';
import { SheetRow } from './SheetRow';

interface Props {
  slot: Slot;
  onSelect: (device: ResourceId) => void;
}

/** The devices of the home that can start a scene, or do something in it. */
export function DeviceList({ slot, onSelect }: Props) {
  const isTrigger = slot === 'triggers';
  const devices = useSelectedFamily((family) =>
    registrationsOf(family)
      .filter(isTrigger ? isSceneConditionCapable : isSceneActionCapable)
      .map((registration) => describe(registration, isTrigger)),
  );
  return (
    <AppFlatList
      {...groupProps('menu', i18n.t('sceneBuilder.pickDevice'))}
      data={devices}
      // Screenfuls that are drawn: homes have hundreds of devices.
      windowSize={7}
      keyExtractor={({ pk }) => String(pk)}
      renderItem={({ item: { pk, ...row } }) => (
        <SheetRow {...row} onPress={row.isRefused ? sayWhyNot : () => onSelect(pk)} />
      )}
      ListEmptyComponent={
        <AppText style={styles.empty}>{i18n.t('sceneBuilder.noDevices')}</AppText>
      }
      style={styles.list}
    />
  );
}

/** Only what a row shows: reports of the devices draw nothing anew. */
function describe(registration: Registration, isTrigger: boolean) {
  const { pk, name, zone, device } = registration;
  const { icon, iconType } = deviceTypeOf(registration);
  const isRefused = isTrigger && device.device_type === 'WEBSOCKET';
  return { pk, icon, iconType, title: name, description: zone?.name, isRefused };
}

function sayWhyNot(): void {
  showAppMessage({
    message: i18n.t('sceneBuilder.triggerNotSupportedTitle'),
    description: i18n.t('sceneBuilder.triggerNotSupported'),
    type: 'warning',
    duration: 3000,
  });
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  empty: { padding: space.huge, textAlign: 'center' },
});
