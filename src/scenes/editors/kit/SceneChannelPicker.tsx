import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { commandFieldsOf, deviceKindOf } from '../../../core/model/deviceKinds';
import { sameID } from '../../../core/model/records';
import type { Registration } from '../../../core/model/types';
import { deviceTypeOf } from '../../../devices/host/deviceTypes';
import { toggleChannelPresentation } from '../../../devices/presentation';
import { ltrLayout } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { groupProps } from '../../../ui/accessibility/groupProps';
import { type SceneChannel, sceneChannelLabel, sceneChannelsOf } from '../../model/sceneTargets';
import { type Choice, ChoiceTile } from './ChoiceTile';
import { sceneChannelColumns } from './choiceColumns';
import { SceneSection } from './SceneSection';

interface Props {
  registration: Registration;
  value: SceneChannel | null;
  onChange: (channel: SceneChannel) => void;
  /** Channels that cannot be chosen here, by index. */
  excludedIndexes?: readonly number[];
}

/** Which output of the device is meant. Shows nothing where there is but one. */
export function SceneChannelPicker({ registration, value, onChange, excludedIndexes = [] }: Props) {
  const columns = sceneChannelColumns(useWindowDimensions().width);
  const channels = sceneChannelsOf(registration).filter(
    ({ index }) => !excludedIndexes.includes(index),
  );
  if (channels.length < 2) return null;
  const title = i18n.t('sceneBuilder.selectChannel');
  return (
    <SceneSection title={title}>
      <View {...groupProps('radiogroup', title)} style={styles.grid}>
        {channels.map((channel) => {
          const isChosen = sameID(channel.pk, value?.pk);
          return (
            <ChoiceTile
              key={channel.pk}
              {...iconOf(registration, channel.index, isChosen)}
              label={sceneChannelLabel(channel)}
              isChosen={isChosen}
              columns={columns}
              onPress={() => onChange(channel)}
            />
          );
        })}
      </View>
    </SceneSection>
  );
}

function iconOf(
  registration: Registration,
  index: number,
  isChosen: boolean,
): Pick<Choice, 'icon' | 'iconType'> {
  const kind = deviceKindOf(registration);
  const { value, ...more } = commandFieldsOf(kind, index) ?? {};
  const isSwitch = value?.max === 1 && Object.keys(more).length === 0;
  if (!isSwitch) return deviceTypeOf(registration);
  const { icon, activeIcon, iconType } = toggleChannelPresentation(kind.name, index);
  return { icon: isChosen ? activeIcon : icon, iconType };
}

// The choices stand as the outputs do on the device, in both languages.
const styles = StyleSheet.create({
  grid: { ...ltrLayout, flexDirection: 'row', flexWrap: 'wrap', margin: -3 },
});
