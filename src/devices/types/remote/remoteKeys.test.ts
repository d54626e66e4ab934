import { expect, it } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import {
  countLearned,
  IR_REMOTE_COMMANDS,
  remoteCommandPatch,
  RF_REMOTE_GROUPS,
  rfRemoteSummary,
} from './remoteKeys';

it('gives every button of a remote its own slot', () => {
  const { media, climate } = IR_REMOTE_COMMANDS;
  const slotsOf = (keys: readonly { slot: number }[]) => keys.map(({ slot }) => slot);
  expect(slotsOf([...media, ...climate])).toEqual(Array.from({ length: 17 }, (_, at) => at + 1));
  expect(slotsOf(RF_REMOTE_GROUPS.flat())).toEqual(Array.from({ length: 21 }, (_, at) => at + 1));
  const stopOfThird = RF_REMOTE_GROUPS[2]![1]!;
  expect(stopOfThird.label).toBe('home.rfStop');
  expect(remoteCommandPatch(stopOfThird, true)).toEqual({ pairing: 1, channel: 8 });
  expect(remoteCommandPatch(climate[0]!, false)).toEqual({ pairing: 0, channel: 13 });
});

it('counts what was learned, however it is reported', () => {
  const data = { ch1: 0, ch2: '', ch3: 'yes', ch4: false, ch5: '1', ch6: true, ch18: 1 };
  expect(countLearned(data, IR_REMOTE_COMMANDS.media)).toBe(2);
});

it.each<[PlainRecord, [number, number, number]]>([
  [{ ch4: 1, ch6: 1 }, [2, 1, 0]],
  [{ ch19: 1, ch20: 1, ch21: 1 }, [3, 1, 1]],
  [{}, [0, 0, 0]],
])('sums up %j', (data, [learned, learnedGroups, completeGroups]) => {
  expect(rfRemoteSummary(data)).toEqual({ learned, learnedGroups, completeGroups });
});
