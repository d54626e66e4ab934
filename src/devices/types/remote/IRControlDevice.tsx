import { channelsInOrder } from '../../commands/channels';
import { localizeDigits, percentSign } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { LearningRemote } from './LearningRemote';
import { countLearned, IR_REMOTE_COMMANDS } from './remoteKeys';

const { media, climate } = IR_REMOTE_COMMANDS;
const ALL = [...media, ...climate];

/** Speaks infrared to televisions and air conditioners, and measures the air of the room. */
export function IRControlDevice(props: DeviceWidgetProps) {
  const { data = {} } = channelsInOrder(props.reg)[0] ?? {};
  return (
    <LearningRemote
      {...props}
      texts={{
        tabs: 'home.irModalTabs',
        overview: 'home.irEnvironment',
        learningTitle: 'home.irLearningTitle',
        learningHint: 'home.irManagementHint',
      }}
      readings={[
        {
          label: i18n.t('home.irTemperature'),
          value: formatDeviceMetric(data['temp']),
          unit: '°C',
          icon: 'thermometer',
        },
        {
          label: i18n.t('home.irHumidity'),
          value: formatDeviceMetric(data['humi']),
          unit: percentSign(),
          icon: 'water-percent',
        },
        {
          label: i18n.t('home.irLearnedButtons'),
          value: localizeDigits(`${countLearned(data, ALL)}/${ALL.length}`),
          icon: 'remote-tv',
        },
      ]}
      groups={[
        { title: i18n.t('home.irMediaControls'), columns: 4, keys: media },
        { title: i18n.t('home.irClimateControls'), columns: 3, keys: climate },
      ]}
    />
  );
}
