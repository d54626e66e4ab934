import { describe, expect, it } from 'vitest';
import type { PlainRecord, Registration } from '../../core/model/types';
import {
  buildDeviceCommand,
  deviceCommandFeedbackMatches,
  deviceStateReady,
} from './deviceCommandBuilder';

function device(uiType: number | undefined, ...states: PlainRecord[]): Registration {
  return {
    pk: 1,
    name: 'Device',
    device: {
      pk: 2,
      device_id: 'a',
      ui_type: uiType,
      channels: states.map((data, index) => ({ index, data })),
    },
  };
}

function build(uiType: number | undefined, state: PlainRecord, patch: PlainRecord) {
  const registration = device(uiType, state);
  return buildDeviceCommand(registration, { index: 0, data: state }, patch);
}

const strip = { value: 0, red: 0, green: 0, blue: 0, brightness: 50 };

describe('building a command', () => {
  it.each<[string, number | undefined, PlainRecord, PlainRecord, PlainRecord]>([
    ['keeps the fields of the type alone', 9, strip, { red: 10, alpha: 5 }, { red: 10 }],
    [
      'takes a switch that reports true',
      1,
      { value: true },
      { value: 1, duration: 9 },
      { value: 1 },
    ],
    [
      'commands a thermostat that is set below 15',
      6,
      { fan: 4, mode: 1, dtemp: 12 },
      { dtemp: 20 },
      { dtemp: 20 },
    ],
    [
      'needs no state of a remote',
      11,
      {},
      { pairing: true, channel: 5 },
      { pairing: true, channel: 5 },
    ],
  ])('%s', (_, uiType, state, patch, data) => {
    expect(build(uiType, state, patch)).toEqual({ ok: true, data, patch: data });
  });

  it('sends the timer of a plug, but does not wait for it in the report', () => {
    expect(build(0, { value: 0 }, { value: 1, duration: 60 })).toEqual({
      ok: true,
      data: { value: 1, duration: 60 },
      patch: { value: 1 },
    });
  });

  it('sends a hotel room its whole record with the change', () => {
    const state = { switch_ch1: false, term1_dtemp: 24 };
    expect(build(25, state, { switch_ch1: true })).toEqual({
      ok: true,
      data: { switch_ch1: true, term1_dtemp: 24 },
      patch: { switch_ch1: true },
    });
  });

  it.each<[number | undefined, PlainRecord, PlainRecord, string]>([
    [5, { pump: 0, fan: 0 }, { fan: 3 }, 'invalid-command'],
    [5, { fan: 0 }, { fan: 1 }, 'incomplete-state'],
    [6, { fan: 0, mode: 0, dtemp: 20 }, { dtemp: 14 }, 'invalid-command'],
    [7, { value: 1 }, { value: 0 }, 'incomplete-state'],
    [9, strip, { value: 1, red: 300 }, 'invalid-command'],
    [13, { value: 1, brightness: 5 }, { brightness: 55.5 }, 'invalid-command'],
    [0, { value: 0 }, { value: true }, 'invalid-command'],
    [0, { value: 0 }, { value: 1, duration: 2 ** 32 }, 'invalid-command'],
    [0, { value: true }, { value: 1 }, 'incomplete-state'],
    [11, {}, { channel: 5 }, 'invalid-command'],
    [1, { value: 0 }, {}, 'invalid-command'],
    [12, { value: 0 }, { value: 1 }, 'incomplete-state'],
    [30, {}, { value: 1 }, 'unsupported'],
    [undefined, {}, { value: 1 }, 'unsupported'],
  ])('refuses type %s in state %o the patch %o', (uiType, state, patch, reason) => {
    expect(build(uiType, state, patch)).toEqual({ ok: false, reason });
  });
});

describe('feedback', () => {
  const bathroom = device(12, { value: 0 }, { value: 0 }, { value: 0 }, { value: true });

  it.each<[string, Registration, number, PlainRecord, boolean]>([
    ['1 confirms true where both are accepted', device(1, { value: 1 }), 0, { value: true }, true],
    ['true does not confirm 1 on a plug', device(0, { value: true }), 0, { value: 1 }, false],
    ...[
      [1, true, true],
      [2, true, true],
      [0, false, true],
      [0, true, false],
      [undefined, false, false],
    ].map(([reported, sent, matches]): [string, Registration, number, PlainRecord, boolean] => [
      `a hotel room that answers ${reported} to ${sent} has obeyed: ${matches}`,
      device(25, { term1_fan: reported }),
      0,
      { term1_fan: sent },
      matches === true,
    ]),
    ['a pulse is confirmed by its end', bathroom, 1, { value: 1 }, true],
    [
      'another value confirms nothing',
      device(13, { value: 1, brightness: 9 }),
      0,
      { brightness: 10 },
      false,
    ],
  ])('%s', (_, registration, index, payload, matches) => {
    const channel = Object.values(registration.device.channels)[index]!;
    expect(deviceCommandFeedbackMatches(registration, channel, payload)).toBe(matches);
  });

  it('takes no bathroom switch that lacks an output', () => {
    const broken = device(12, { value: 0 }, { value: 0 }, { value: 0 });
    expect(deviceStateReady(broken, { index: 0, data: { value: 0 } })).toBe(false);
  });
});
