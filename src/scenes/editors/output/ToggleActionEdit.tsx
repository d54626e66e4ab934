import { useState } from 'react';
import {
  isWcPulse,
  isWcSwitch,
  wcChannelLayoutValid,
} from '../../../devices/commands/deviceCommandBuilder';
import { i18n } from '../../../i18n/i18n';
import type { SceneValue } from '../../model/scene';
import { type SceneChannel, sceneChannelLabel } from '../../model/sceneTargets';
import { SceneChannelPicker } from '../kit/SceneChannelPicker';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented, type SceneSegmentOption } from '../kit/SceneSegmented';
import { useSceneChannel } from '../kit/useSceneChannel';
import type { ActionFormProps } from '../sceneForm';

/** Switches one output of a device on or off, or asks it for a pulse. */
export function ToggleActionEdit({ reg, initial, onSubmit }: ActionFormProps) {
  const [channel, setChannel] = useSceneChannel(reg, initial);
  const [value, setValue] = useState<SceneValue>(initial?.value ?? 0);
  const isPulse = isWcPulse(reg, channel?.index);
  const isSound = !isWcSwitch(reg) || wcChannelLayoutValid(reg);

  function choose(next: SceneChannel) {
    setChannel(next);
    if (isWcPulse(reg, next.index)) setValue(1);
  }

  return (
    <SceneForm
      summary={summaryOf(sceneChannelLabel(channel), value === 1, isPulse)}
      onAccept={channel && isSound && (() => onSubmit({ channel, value }))}
    >
      <SceneChannelPicker registration={reg} value={channel} onChange={choose} />
      <SceneSection title={i18n.t('triggerGuide.valueLabel')}>
        <SceneSegmented
          options={isPulse ? pulseOptions() : switchOptions()}
          value={value}
          onChange={setValue}
        />
      </SceneSection>
    </SceneForm>
  );
}

const switchOptions = (): SceneSegmentOption<number>[] => [
  { value: 1, label: i18n.t('triggerGuide.opt.on'), icon: 'power' },
  { value: 0, label: i18n.t('triggerGuide.opt.off'), icon: 'power-off' },
];

const pulseOptions = (): SceneSegmentOption<number>[] => [
  {
    value: 1,
    label: i18n.t('home.wcPulseTrigger'),
    icon: 'gesture-tap',
    iconType: 'MaterialCommunityIcons',
  },
  { value: 0, label: i18n.t('home.wcPulseCancel'), icon: 'stop' },
];

function summaryOf(channel: string, isOn: boolean, isPulse: boolean): string {
  if (isPulse) {
    return i18n.t(`sceneBuilder.wcPulse${isOn ? 'Trigger' : 'Cancel'}Summary`, { channel });
  }
  return i18n.t(`sceneBuilder.namedChannel${isOn ? 'On' : 'Off'}`, { channel });
}
