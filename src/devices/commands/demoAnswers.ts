import type { LiveHome } from '../../core/family/liveHome';
import type { PlainRecord, ResourceId } from '../../core/model/types';
import { isDemoDevice } from '../deviceIdentity';
import { channelsInOrder } from './channels';

/** Milliseconds that a demo device takes to answer, and to finish what takes longer. */
const DEMO_DELAY = 180;
const DEMO_WORK = 2500;

export interface DemoCommand {
  /** What a demo device tells of its channel after the command. */
  pretend?: (data: PlainRecord) => PlainRecord;
  /** What it tells once more, when it has finished. */
  pretendLater?: (data: PlainRecord) => PlainRecord;
}

/** Nothing leaves for a device of the demo home: it answers by itself. */
export function createDemoAnswers(pk: ResourceId, home: Pick<LiveHome, 'device' | 'takeReport'>) {
  function reportIn(delay: number, index?: unknown, pretend?: DemoCommand['pretend']): void {
    setTimeout(() => {
      const registration = home.device(pk);
      if (!registration) return;
      const channels = channelsInOrder(registration).map((channel) => {
        if (!pretend || channel.index !== index) return channel;
        const data = { ...channel.data, ...pretend(channel.data) };
        return { ...channel, data, version: Number(channel.version ?? 0) + 1 };
      });
      home.takeReport({ pk, device: { channels } });
    }, delay);
  }

  return {
    isDemo(): boolean {
      const device = home.device(pk);
      return device !== null && isDemoDevice(device);
    },
    tellState: () => reportIn(DEMO_DELAY),
    obey(index: unknown, { pretend, pretendLater }: DemoCommand): void {
      reportIn(DEMO_DELAY, index, pretend);
      if (pretendLater) reportIn(DEMO_WORK, index, pretendLater);
    },
  };
}
