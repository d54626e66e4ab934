import { View } from 'react-native';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import { groupProps } from '../../../ui/accessibility/groupProps';
import type { IconName } from '../../../ui/text/AppIcon';
import { TRIGGER_KIND } from '../../model/sceneDraft';
import { SheetRow } from './SheetRow';

type TriggerKind = (typeof TRIGGER_KIND)[keyof typeof TRIGGER_KIND];

interface TriggerType {
  kind: TriggerKind;
  icon: IconName;
  title: PlainTextKey;
  description: PlainTextKey;
}

const TYPES: readonly TriggerType[] = [
  {
    kind: TRIGGER_KIND.DEVICE_STATE,
    icon: 'toggle-on',
    title: 'sceneBuilder.kindDeviceState',
    description: 'sceneBuilder.kindDeviceStateDesc',
  },
  {
    kind: TRIGGER_KIND.TIME,
    icon: 'schedule',
    title: 'sceneBuilder.kindTime',
    description: 'sceneBuilder.kindTimeDesc',
  },
];

/** What can start a scene. */
export function TriggerTypes({ onSelect }: { onSelect: (kind: TriggerKind) => void }) {
  return (
    <View {...groupProps('menu', i18n.t('sceneBuilder.addTrigger'))}>
      {TYPES.map(({ kind, icon, title, description }) => (
        <SheetRow
          key={kind}
          icon={icon}
          title={i18n.t(title)}
          description={i18n.t(description)}
          onPress={() => onSelect(kind)}
        />
      ))}
    </View>
  );
}
