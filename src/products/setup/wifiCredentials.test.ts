import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { i18n } from '../../i18n/i18n';
import { createWifiCredentials } from './wifiCredentials';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const success = (data: unknown): ApiResponse => ({ ok: true, status: 200, data });
const failure = (data: unknown = null, status: number | null = null): ApiResponse => ({
  ok: false,
  status,
  problem: 'CLIENT_ERROR',
  data,
});
const ready = (...networks: unknown[]) => success({ status: 'ready', networks });

const HOME = { ssid: 'Home', rssi: -40, secure: true };
const CAFE = { ssid: 'Café', rssi: -60, secure: false };

/** A device that answers as the test says, last answer first to repeat. */
function createStep(firmwareType: 'mqtt' | 'legacy', answers: ApiResponse[]) {
  const answer = () => Promise.resolve(answers.length > 1 ? answers.shift()! : answers[0]!);
  const scans: boolean[] = [];
  const posts: string[][] = [];
  const accepted: string[][] = [];
  const step = createWifiCredentials({
    firmwareType,
    getNetworks: (refresh) => (scans.push(refresh), answer()),
    postCredentials: (...[ssid, password, regId]) => (
      posts.push([ssid, password, regId]),
      answer()
    ),
    getStatus: answer,
    makeId: () => `id-${posts.length + 1}`,
    onAccepted: (...given) => void accepted.push(given),
  });
  return { ...step, scans, posts, accepted };
}

test('asks every second until the device has looked around, and leaves out broken entries', async () => {
  const broken = [null, { rssi: -40 }, { ssid: 7 }, { ssid: '' }];
  const step = createStep('mqtt', [
    failure(),
    success({ status: 'scanning' }),
    ready(...broken, HOME, CAFE),
  ]);
  step.start();
  await vi.advanceTimersByTimeAsync(1999);
  expect(step.scans).toEqual([false, false]);
  expect(step.getSnapshot()).toMatchObject({ scanning: true, networks: [] });
  await vi.advanceTimersByTimeAsync(1);
  expect(step.getSnapshot()).toMatchObject({ scanning: false, networks: [HOME, CAFE] });
});

test.each([
  ['its own reason', failure({ error: 'No antenna' }, 500), 'No antenna'],
  [
    'no reason that can be shown',
    failure({ error: { code: 7 } }, 500),
    i18n.t('requestState.errorMessage'),
  ],
  ['no answer', failure(), i18n.t('products.provisioningConnectionTimeout')],
])('gives up after 16 requests, with %s, and keeps the networks', async (_, last, message) => {
  const step = createStep('mqtt', [ready(HOME), last]);
  step.start();
  await vi.advanceTimersByTimeAsync(0);
  step.rescan();
  await vi.advanceTimersByTimeAsync(14_999);
  expect(step.getSnapshot().scanning).toBe(true);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(step.scans).toEqual([false, true, ...Array(15).fill(false)]);
  expect(step.getSnapshot()).toMatchObject({
    scanning: false,
    scanError: message,
    networks: [HOME],
  });
});

test('a new scan and the end of the step silence the one before', async () => {
  const step = createStep('mqtt', [failure()]);
  const end = step.start();
  await vi.advanceTimersByTimeAsync(500);
  step.rescan();
  await vi.advanceTimersByTimeAsync(900);
  expect(step.scans).toEqual([false, true]);
  end();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(step.scans).toHaveLength(2);
});

test('says at once that a list cannot be read', async () => {
  const step = createStep('mqtt', [success({ status: 'ready', networks: {} })]);
  step.start();
  await vi.advanceTimersByTimeAsync(0);
  expect(step.getSnapshot()).toMatchObject({
    scanning: false,
    scanError: i18n.t('requestState.invalidMessage'),
  });
});

test('a refused Wi-Fi can be sent again, under an id of its own', async () => {
  const step = createStep('mqtt', [failure({ error: [] }, 400), success({})]);
  await step.submit('Home', 'wrong');
  expect(step.getSnapshot().submitError).toBe(i18n.t('products.provisioningCredentialsFailed'));
  expect(step.accepted).toEqual([]);
  await step.submit('Home', 'right');
  expect(step.getSnapshot().submitError).toBeNull();
  expect(step.posts).toEqual([
    ['Home', 'wrong', 'id-1'],
    ['Home', 'right', 'id-2'],
  ]);
  expect(step.accepted).toEqual([['Home', 'id-2']]);
});

test.each([
  ['testing', [['Home', 'id-1']]],
  ['success', [['Home', 'id-1']]],
  ['idle', []],
])('goes by the device itself when its answer got lost: %s', async (status, accepted) => {
  const step = createStep('mqtt', [failure(), success({ status })]);
  await step.submit('Home', 'right');
  expect(step.accepted).toEqual(accepted);
  expect(step.getSnapshot().submitError === null).toBe(accepted.length > 0);
});

test('an open network gets no password, unless a closed one has the same name', async () => {
  const step = createStep('mqtt', [ready(CAFE, HOME, { ...HOME, secure: false }), success({})]);
  step.start();
  await vi.advanceTimersByTimeAsync(0);
  await step.submit('Café', 'left over');
  await step.submit('Home', 'needed');
  expect(step.posts.map(([, password]) => password)).toEqual(['', 'needed']);
});

test.each([
  ['Home ', 'Home'],
  [' Two  ', 'Two'],
  ['Blank ', 'Blank '],
  ['Hidden ', 'Hidden '],
])('takes "%s" for the network "%s"', async (typed, meant) => {
  const named = (ssid: string) => ({ ...HOME, ssid });
  const networks = ['Home', 'Two', 'Blank', 'Blank '].map(named);
  const step = createStep('mqtt', [ready(...networks), success({})]);
  step.start();
  await vi.advanceTimersByTimeAsync(0);
  await step.submit(typed, 'secret');
  expect(step.accepted).toEqual([[meant, 'id-1']]);
});

test.each(['mqtt', 'legacy'] as const)(
  'does not blame a %s device for what it never heard',
  async (firmwareType) => {
    const step = createStep(firmwareType, [failure()]);
    await step.submit('Home', 'right');
    expect(step.accepted).toEqual([]);
    const submitError = i18n.t('products.provisioningConnectionTimeout');
    expect(step.getSnapshot()).toMatchObject({ submitError, isOutOfReach: true });
  },
);

test('an older device is never asked for networks, and goes on whatever it answers', async () => {
  const step = createStep('legacy', [failure(null, 404), failure(), failure(null, 404)]);
  const end = step.start();
  await step.submit('Home', 'secret');
  expect(step.scans).toEqual([]);
  expect(step.accepted).toEqual([['Home', 'id-1']]);

  const late = step.submit('Home', 'secret');
  end();
  await late;
  expect(step.accepted).toHaveLength(1);
});
