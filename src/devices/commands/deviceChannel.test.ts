import { expect, it, vi } from 'vitest';
import { firstChannelOf } from './deviceChannel';
import type { ConventionalDeviceController } from './useConventionalDeviceController';

function setUp(state: Partial<ConventionalDeviceController>) {
  const sendChannelData = vi.fn();
  const controller: ConventionalDeviceController = {
    commandStates: {},
    pending: {},
    errors: {},
    channels: [{ index: 2, data: { speed: 1 } }],
    canControl: true,
    access: {
      level: 1,
      known: true,
      canView: true,
      canUse: true,
      canEdit: true,
      firmwareBlocked: false,
    },
    online: true,
    bridged: false,
    sendChannelData,
    retryChannelData: vi.fn(),
    ...state,
  };
  return { sendChannelData, ...firstChannelOf(controller) };
}

const isSpeed = (patch: object) => 'speed' in patch;
const isPump = (patch: object) => 'pump' in patch;

it('sends on the channel that comes first, and nothing for null', () => {
  const { send, sendChannelData } = setUp({});
  send(null);
  send({ speed: 2 });
  expect(sendChannelData.mock.calls).toEqual([[2, { speed: 2 }]]);
});

it('shows a running command on its own control, and holds the others back', () => {
  const { stateOf } = setUp({ pending: { 2: { speed: 2 } } });
  expect(stateOf(isSpeed)).toEqual({ pending: true, error: false, disabled: false });
  expect(stateOf(isPump)).toEqual({ pending: false, error: false, disabled: true });
});

it('shows a failure where it was asked for, and lets everything be tried', () => {
  const failed = { id: 1, key: '2', payload: { speed: 2 }, status: 'timed_out' } as const;
  const { stateOf } = setUp({ errors: { 2: 'timed_out' }, commandStates: { 2: failed } });
  expect(stateOf(isSpeed)).toEqual({ pending: false, error: 'timed_out', disabled: false });
  expect(stateOf(isPump)).toEqual({ pending: false, error: false, disabled: false });
});

it.each([{ online: false }, { canControl: false }, { channels: [] }])(
  'takes no press with %j',
  (state) => {
    expect(setUp(state).stateOf(isSpeed).disabled).toBe(true);
  },
);
