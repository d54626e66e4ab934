import { describe, expect, it } from 'vitest';
import type { Channel, PlainRecord } from '../../../core/model/types';
import {
  acceptSoravelState,
  ALL_CURTAINS,
  allCurtainsReadiness,
  buildSoravelCommand,
  CURTAIN_COUNT,
  curtainBadge,
  hasValidPaired,
  initialSoravelState,
  soravelSummary,
  type SoravelState,
} from './soravelModel';

/** The first curtains with these masks, all others empty. */
const masks = (...first: unknown[]) => [
  ...first,
  ...Array<number>(CURTAIN_COUNT - first.length).fill(0),
];
const report = (data: PlainRecord, version?: number | string): Channel => ({
  index: 0,
  version,
  data: { paired: masks(7), ...data },
});
const learning = { action: 'learn', status: 'learning', curtain: 3, command: 'up' };

it.each([
  ['32 masks', masks(7, 1), true],
  ['31', masks().slice(1), false],
  ['33', [...masks(), 0], false],
  ['too large', masks(8), false],
  ['negative', masks(-1), false],
  ['a fraction', masks(1.5), false],
  ['a text', masks('1'), false],
  ['none', undefined, false],
])('masks: %s', (_, paired, isValid) => {
  expect(hasValidPaired(paired)).toBe(isValid);
  const state = initialSoravelState(undefined);
  expect(acceptSoravelState(state, report({ paired })) !== state).toBe(isValid);
  expect(soravelSummary(paired).ready).toBe(isValid);
});

it('counts curtains by what they have learned', () => {
  const paired = masks(7, 7, 4, 1);
  expect(paired.map((mask) => curtainBadge(Number(mask))).slice(1, 5)).toEqual([
    'complete',
    'partial',
    'partial',
    'empty',
  ]);
  expect(soravelSummary(paired)).toMatchObject({
    complete: 2,
    partial: 2,
    empty: 28,
    configured: 4,
  });
  expect(soravelSummary(null)).toMatchObject({ ready: false, empty: 32, configured: 0 });
  expect(allCurtainsReadiness(paired, 'down')).toMatchObject({ learned: 3, partial: true });
  expect(allCurtainsReadiness(masks(1), 'down')).toMatchObject({ learned: 0, enabled: false });
});

describe('a command', () => {
  it.each([
    ['send', ALL_CURTAINS, 'up', null],
    ['test', ALL_CURTAINS, 'stop', null],
    ['learn', 32, 'down', null],
    ['learn', ALL_CURTAINS, 'up', 'invalid curtain target'],
    ['forget', ALL_CURTAINS, 'up', 'invalid curtain target'],
    ['send', 0, 'up', 'invalid curtain target'],
    ['send', 34, 'up', 'invalid curtain target'],
    ['send', 2.5, 'up', 'invalid curtain target'],
    ['send', 1, undefined, 'invalid RF command'],
  ] as const)('%s %s %s', (action, curtain, command, message) => {
    const build = () => buildSoravelCommand(masks(), { action, curtain, command });
    if (message) expect(build).toThrow(message);
    else expect(build()).toEqual({ action, curtain, command });
  });

  it('needs the masks, unless it cancels', () => {
    expect(() => buildSoravelCommand(null, { action: 'send', curtain: 1, command: 'up' })).toThrow(
      'paired must contain exactly 32 integer masks from 0 to 7',
    );
    expect(buildSoravelCommand(null, { action: 'cancel', curtain: 5, command: 'up' })).toEqual({
      action: 'cancel',
    });
  });
});

describe('a report', () => {
  const held = acceptSoravelState(initialSoravelState(undefined), report({}, 100));
  /** The app has just sent this. */
  const sent = (event: PlainRecord): SoravelState => {
    const state = acceptSoravelState(held, report({ ...event, status: 'sending' }, 100));
    return { ...state, operation: state.operation && { ...state.operation, baselineVersion: 100 } };
  };
  const operationOf = ({ operation, lastResult }: SoravelState) => [
    operation?.status,
    lastResult?.status,
  ];

  it.each([
    ['older', 99, false],
    ['equal', 100, true],
    ['without a version', undefined, true],
    ['beyond 64 bits', '18446744073709551616', false],
    ['negative', -1, false],
    ['with letters', '1e3', false],
  ])('%s', (_, version, isTaken) => {
    expect(acceptSoravelState(held, report({}, version)) !== held).toBe(isTaken);
  });

  it('of an operation counts once', () => {
    const once = acceptSoravelState(held, report(learning, 101));
    expect(operationOf(once)).toEqual(['learning', undefined]);
    const ended: SoravelState = { ...once, operation: null };
    expect(operationOf(acceptSoravelState(ended, report(learning, 101)))).toEqual([
      undefined,
      undefined,
    ]);
    expect(operationOf(acceptSoravelState(ended, report(learning, 102)))[0]).toBe('learning');
  });

  it('that is not live opens nothing, nor does the same one when it comes live', () => {
    const done = report({ ...learning, status: 'success' }, 101);
    const listed = acceptSoravelState(held, done, { fresh: false });
    expect(operationOf(listed)).toEqual([undefined, undefined]);
    expect(operationOf(acceptSoravelState(listed, done))).toEqual([undefined, undefined]);
  });

  it.each([
    ['not newer than the command', { status: 'success' }, 100, ['sending', undefined]],
    ['of its end', { status: 'success' }, 101, [undefined, 'success']],
    ['of another curtain', { status: 'busy', curtain: 4 }, 101, ['sending', undefined]],
    ['of another action', { status: 'success', action: 'test' }, 101, ['sending', undefined]],
    ['with a status that is none', { status: 'humming' }, 101, ['sending', undefined]],
  ])('%s, while the app waits', (_, change, version, expected) => {
    const order = { action: 'send', curtain: 3, command: 'up' };
    const state = acceptSoravelState(sent(order), report({ ...order, ...change }, version));
    expect(operationOf(state)).toEqual(expected);
    expect(state.lastVersion).toBe(version);
  });

  it('ends a cancel whatever its target, and only as a cancel', () => {
    const cancelling = sent({ action: 'cancel' });
    const learned = report({ ...learning, status: 'cancelled' }, 101);
    expect(operationOf(acceptSoravelState(cancelling, learned))[0]).toBe('sending');
    const cancelled = report({ action: 'cancel', status: 'cancelled', curtain: 3 }, 102);
    expect(operationOf(acceptSoravelState(cancelling, cancelled))).toEqual([
      undefined,
      'cancelled',
    ]);
  });
});
