import { beforeEach, expect, it } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import { localeStore } from '../../../i18n/localeStore';
import { createFakeHome } from '../../fakeHome';
import '../../host/mergeRules';
import { bridgeHealth, networkPresentation, readBridgeSummary } from './bridgeSummary';

const summary = { connected: 7, configured: 8, rules: 4, medium: 'wifi' } as const;
const better = { ...summary, connected: 8 };

beforeEach(() => localeStore.setLocale('en'));

function setUp() {
  const home = createFakeHome({ ui_type: 15, states: [summary], version: 900 });
  return { ...home, shown: () => readBridgeSummary(home.device()) };
}

it.each<[string, PlainRecord, number | undefined]>([
  ['an older report', better, 899],
  ['a count below zero', { ...better, connected: -1 }, 901],
  ['a count in words', { ...better, configured: '8' }, 901],
  ['an unknown network', { ...better, medium: 'usb' }, 901],
  ['a missing count', { connected: 8, configured: 8, medium: 'wifi' }, undefined],
])('loses nothing to %s', (_, data, version) => {
  const { report, shown } = setUp();
  report({ index: 0, data, version });
  expect(shown()).toEqual(summary);
  report({ index: 0, data: better, version: 902 });
  expect(shown()).toEqual(better);
});

it('takes news of the same version, and of none', () => {
  const { report, shown } = setUp();
  report({ index: 0, data: better, version: 900 });
  expect(shown()).toEqual(better);
  report({ index: 0, data: summary });
  expect(shown()).toEqual(summary);
});

it('starts afresh when the bridge was replaced, which counts its versions anew', () => {
  const { listed, load, report, shown } = setUp();
  const channels = [{ index: 0, data: {}, version: 1 }];
  load(1, { ...listed, device: { ...listed.device, device_id: 'another', channels } });
  expect(shown()).toBeNull();
  report({ index: 0, data: better, version: 2 });
  expect(shown()).toEqual(better);
});

it.each([
  [summary, true, 'Wi-Fi', '1 configured device disconnected', 'warning'],
  [better, true, 'Wi-Fi', 'All configured devices are connected', 'success'],
  [{ ...summary, connected: 9 }, true, 'Wi-Fi', 'All configured devices are connected', 'success'],
  [{ ...summary, connected: 0 }, true, 'Wi-Fi', 'Configured devices are not connected', 'danger'],
  [
    { ...summary, configured: 0, medium: 'none' as const },
    true,
    'No uplink',
    'No local devices configured',
    'textSecondary',
  ],
  [null, true, 'Syncing', 'Waiting for valid bridge status', 'warning'],
  [summary, false, 'Offline', 'Offline', 'offline'],
] as const)('says of %j, online %s, how it stands', (known, online, network, text, tone) => {
  expect(networkPresentation(known, online).text).toBe(network);
  expect(bridgeHealth(known, online)).toMatchObject({ text, tone });
});
