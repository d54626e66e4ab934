import { channelsInOrder } from '../../commands/channels';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { LearningRemote } from './LearningRemote';
import { RF_REMOTE_GROUPS, rfRemoteSummary } from './remoteKeys';

/** Speaks radio to shutters and gates: seven remotes with three buttons each. */
export function RFControlDevice(props: DeviceWidgetProps) {
  const { data = {} } = channelsInOrder(props.reg)[0] ?? {};
  const { learned, learnedGroups, completeGroups } = rfRemoteSummary(data);
  const ofAll = (count: number, total = RF_REMOTE_GROUPS.length) =>
    localizeDigits(`${count}/${total}`);
  return (
    <LearningRemote
      {...props}
      texts={{
        tabs: 'home.rfModalTabs',
        overview: 'home.rfOverview',
        learningTitle: 'home.rfLearningTitle',
        learningHint: 'home.rfManagementHint',
        controls: 'home.rfRemoteControls',
      }}
      readings={[
        {
          label: i18n.t('home.rfLearnedButtons'),
          value: ofAll(learned, RF_REMOTE_GROUPS.flat().length),
          icon: 'remote',
        },
        { label: i18n.t('home.rfLearnedGroups'), value: ofAll(learnedGroups), icon: 'remote-tv' },
        {
          label: i18n.t('home.rfCompleteGroups'),
          value: ofAll(completeGroups),
          icon: 'check-circle-outline',
        },
      ]}
      groups={RF_REMOTE_GROUPS.map((keys, at) => ({
        title: i18n.t('home.rfRemoteGroup', { number: localizeDigits(at + 1) }),
        isSaid: true,
        columns: 3,
        keys,
      }))}
    />
  );
}
