import { useState } from 'react';
import { readHotelState } from '../../../devices/types/hotelRoom/hotelState';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { hotelSwitchOf } from '../../model/sceneDraft';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented } from '../kit/SceneSegmented';
import { useSceneChannel } from '../kit/useSceneChannel';
import type { ActionFormProps } from '../sceneForm';

/** Switches one light of a hotel room. Another light of the room is another action. */
export function HotelActionEdit({ reg, initial, onSubmit }: ActionFormProps) {
  const [channel] = useSceneChannel(reg, initial);
  const stored = initial && hotelSwitchOf(initial.data);
  const [light, setLight] = useState(stored ?? 'switch_ch1');
  const [isOn, setOn] = useState(() => (stored ? Boolean(initial.data[stored]) : true));
  const title = i18n.t('home.device.lights');
  const no = localizeDigits(light.replace('switch_ch', ''));
  return (
    <SceneForm
      instructions={i18n.t('actionGuide.hotelInstructions')}
      summary={i18n.t(`actionGuide.hotelSummary${isOn ? 'On' : 'Off'}`, { no })}
      onAccept={channel && (() => onSubmit({ channel, value: 0, data: { [light]: isOn ? 1 : 0 } }))}
    >
      <SceneSection title={title}>
        <SceneSegmented
          accessibilityLabel={title}
          value={light}
          onChange={setLight}
          options={readHotelState(channel?.data ?? {}).lights.map(({ key, isBedside }, at) => {
            const isLit = isOn && key === light;
            return {
              value: key,
              label: localizeDigits(at + 1),
              accessibilityLabel: `${title} ${localizeDigits(at + 1)}`,
              icon: isBedside
                ? isLit
                  ? 'bed'
                  : 'bed-outline'
                : isLit
                  ? 'lightbulb'
                  : 'lightbulb-outline',
              iconType: 'MaterialCommunityIcons',
            };
          })}
        />
      </SceneSection>
      <SceneSegmented
        value={isOn}
        onChange={setOn}
        options={[
          { value: true, label: i18n.t('triggerGuide.opt.on') },
          { value: false, label: i18n.t('triggerGuide.opt.off') },
        ]}
      />
    </SceneForm>
  );
}
