import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { deviceKindOf } from '../../../core/model/deviceKinds';
import {
  IR_REMOTE_COMMANDS,
  remoteCommandPatch,
  type RemoteKey,
  RF_REMOTE_GROUPS,
} from '../../../devices/types/remote/remoteKeys';
import { ltrLayout } from '../../../i18n/direction';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { groupProps } from '../../../ui/accessibility/groupProps';
import { ChoiceTile } from '../kit/ChoiceTile';
import { SceneForm } from '../kit/SceneForm';
import { useSceneChannel } from '../kit/useSceneChannel';
import type { ActionFormProps } from '../sceneForm';

const COLUMNS = 6;
const INFRARED: readonly RemoteKey[] = [...IR_REMOTE_COMMANDS.media, ...IR_REMOTE_COMMANDS.climate];
/** Scenes reach the first six remotes of the seven. */
const RADIO: readonly RemoteKey[] = RF_REMOTE_GROUPS.slice(0, 6).flat();

/** Has a remote send one of the codes that it has learned. */
export function RemoteButtonActionEdit({ reg, initial, onSubmit }: ActionFormProps) {
  const [channel] = useSceneChannel(reg, initial);
  const [slot, setSlot] = useState(() => Number(initial?.data['channel'] ?? 1));
  const keys = deviceKindOf(reg).name === 'rfRemote' ? RADIO : INFRARED;
  const summaryOf = (ch: number) => i18n.t('actionGuide.remoteSummary', { ch: localizeDigits(ch) });
  return (
    <SceneForm
      instructions={i18n.t('actionGuide.remoteInstructions')}
      summary={summaryOf(slot)}
      onAccept={
        channel &&
        (() => onSubmit({ channel, value: 0, data: remoteCommandPatch({ slot }, false) }))
      }
    >
      <View {...groupProps('radiogroup', i18n.t('sceneBuilder.selectChannel'))} style={styles.grid}>
        {keys.map((key) => (
          <ChoiceTile
            key={key.slot}
            label={localizeDigits(key.slot)}
            accessibilityLabel={`${i18n.t(key.label)}, ${summaryOf(key.slot)}`}
            icon={key.icon}
            iconType="MaterialCommunityIcons"
            isChosen={key.slot === slot}
            columns={COLUMNS}
            onPress={() => setSlot(key.slot)}
          />
        ))}
      </View>
    </SceneForm>
  );
}

const styles = StyleSheet.create({
  grid: { ...ltrLayout, flexDirection: 'row', flexWrap: 'wrap', margin: -3 },
});
