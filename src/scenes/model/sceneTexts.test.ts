import { beforeEach, describe, expect, it } from 'vitest';
import type { PlainRecord } from '../../core/model/types';
import { datapoint, datapointID } from '../../devices/special/gateway/fakeGateway';
import { localeStore } from '../../i18n/localeStore';
import { createTarget } from '../fakeTarget';
import { sceneActionDescription } from './actionTexts';
import type { SceneCondition, SceneValue } from './scene';
import type { SceneAction } from './sceneDraft';
import { conditionDescription, timeSummary } from './triggerTexts';

beforeEach(() => localeStore.setLocale('en'));

const action = (value: SceneValue | null, data: PlainRecord = {}): SceneAction => ({
  id: 'a',
  channelPk: 100,
  value,
  data,
});

const COLOR = { red: 1, green: 2, blue: 3, brightness: 60 };
const SUMMER = { power: true, summer_winter: false, dtemp_water: 45 };
const WATER_ONLY = 'Will turn OFF the boiler. · Will set Season Summer, Water temperature 45°C.';

describe('an action in words', () => {
  it.each<[type: number, index: number, value: SceneValue | null, data: PlainRecord, text: string]>(
    [
      [0, 0, 1, {}, 'Will turn ON the plug.'],
      [8, 0, 1, { duration: 59 }, 'Will turn ON the plug for 59s.'],
      [8, 0, 1, { duration: 90 }, 'Will turn ON the plug for 1m.'],
      [8, 0, 0, { duration: 90 }, 'Will turn OFF the plug.'],
      [1, 0, 1, {}, 'Turn on Output 1'],
      [2, 1, 0, {}, 'Turn off Output 2'],
      [2, 1, true, {}, 'Turn on Output 2'],
      [5, 0, 1, { pump: 1, fan: 2 }, 'Will set pump ON and fan speed 2.'],
      [5, 0, 0, {}, 'Will set pump OFF and fan off.'],
      [6, 0, 0, { dtemp: 24, mode: 1, fan: 4 }, 'Will set 24°C, heating mode, fan auto.'],
      [6, 0, 0, { dtemp: 24, fan: 1 }, 'Will set Target temp. 24°C, Fan speed 1.'],
      [7, 0, 2, {}, 'Output 1 · Will close the curtain.'],
      [7, 0, 0, {}, 'Will stop Output 1.'],
      [9, 0, 1, COLOR, 'Will turn ON with the chosen color at 60% brightness.'],
      [9, 0, 1, {}, 'Turn on Output 1'],
      [9, 0, 0, COLOR, 'Will turn OFF the light. · Will set Color, Brightness 60%.'],
      [10, 0, 0, {}, 'Will turn OFF the sound meter.'],
      [10, 0, null, { sensitivity: 60 }, 'Will set Sensitivity 60 dB.'],
      [11, 0, 0, { channel: 13, pairing: 0 }, 'Will send channel 13.'],
      [12, 1, 1, {}, 'Will request a 500 ms pulse on Output 2.'],
      [12, 2, 1, {}, 'Turn on Output 3'],
      [13, 0, 1, { brightness: 70 }, 'Will set Output 1 to 70% brightness.'],
      [13, 0, 1, {}, 'Turn on Output 1'],
      [14, 1, 0, { brightness: 0 }, 'Turn off Output 2'],
      [15, 0, 1, {}, 'Configured action'],
      [18, 0, 1, {}, 'Will move Output 1 to the right.'],
      [18, 1, 1, {}, 'Will raise Output 2.'],
      [21, 0, 1, {}, 'Will move Output 1 to the left.'],
      [23, 0, 0, SUMMER, 'Will turn ON in summer mode — water 45°C.'],
      [23, 0, 0, { ...SUMMER, power: false }, WATER_ONLY],
      [24, 2, 2, {}, 'Output 3 · Closed'],
      [24, 2, 0, {}, 'Will stop Output 3.'],
      [25, 0, 0, { switch_ch3: 1 }, 'Will turn ON light 3.'],
      [26, 0, 2, {}, 'Will set the towel dryer to Level 2.'],
    ],
  )('type %i, channel %i, %s, %j', (type, index, value, data, text) => {
    const words = sceneActionDescription(action(value, data), createTarget(type, { index }));
    expect([words.text.replaceAll('\u200e', ''), words.hasWarning]).toEqual([text, false]);
  });

  const masks = (...learned: number[]) => [...learned, ...Array(32 - learned.length).fill(0)];
  const up = (curtain: unknown) => ({ action: 'send', curtain, command: 'up' });
  const online = datapoint({ title: 'Supply', unit: '°C', decimals: 2 });
  const button = { ...online, widget: 'button', value: null };
  const select = { ...online, widget: 'select' };
  const write = { action: 'write', datapoint_id: datapointID(0), value: 21.456 };
  const locked = { settings: { lock: 1 } };
  it.each<[what: string, type: number, device: object, data: PlainRecord, text: string, ok?: true]>(
    [
      ['a cooler of old', 5, {}, {}, 'This cooler action used'],
      ['a room without a light', 25, {}, {}, 'Nothing is chosen'],
      ['a bell', 29, {}, { action: 'ring' }, 'Ring for 3 seconds', true],
      ['a locked bell', 29, locked, { action: 'ring' }, 'Ring for 3 seconds · Currently locked'],
      ['a bell with more', 29, {}, { action: 'ring', duration: 5 }, 'Invalid doorbell'],
      ['a curtain', 28, { data: { paired: masks(1) } }, up('1'), 'Curtain 1 · Up · Learned', true],
      [
        'a forgotten way',
        28,
        { data: { paired: masks(4) } },
        up(1),
        'Curtain 1 · Up · Direction is',
      ],
      [
        'all curtains',
        28,
        { data: { paired: masks(1, 1) } },
        up(33),
        'All Curtains · Up · 2 / 32',
        true,
      ],
      ['no curtain', 28, { data: { paired: masks(1) } }, up(34), 'Invalid Soravel'],
      ['an unknown remote', 28, {}, up(2), 'Curtain 2 · Up · Current curtain state'],
      ['a datapoint', 30, { data: online }, write, 'Supply · 21.46 °C', true],
      [
        'offline',
        30,
        { data: online, is_online: false },
        write,
        'Supply · 21.46 °C · The datapoint is',
      ],
      ['gone', 30, {}, write, `Datapoint ${datapointID(0)} · 21.456 · The exact datapoint`],
      ['no value', 30, { data: online }, { ...write, value: undefined }, 'Supply · Modbus Gateway'],
      ['a button by now', 30, { data: button }, write, 'Supply · Trigger · Modbus Gateway'],
      ['an option of before', 30, { data: select }, write, 'Supply · 21.46 °C · Modbus Gateway'],
      [
        'read-only',
        30,
        { data: { ...online, writable: false } },
        write,
        'Supply · 21.46 °C · This data',
      ],
    ],
  )('%s', (_what, type, device, data, start, isFine) => {
    const { text, hasWarning } = sceneActionDescription(
      action(1, data),
      createTarget(type, device),
    );
    expect(text.replaceAll('\u200e', '').slice(0, start.length)).toBe(start);
    expect(hasWarning).toBe(isFine !== true);
  });

  it('tells that a datapoint was changed since, under the name that it had', () => {
    const { text, hasWarning } = sceneActionDescription(
      {
        ...action(1, { ...write, value: true }),
        presentation: {
          datapoint_id: datapointID(0),
          revision: 3,
          title: 'Pump',
          group: 'Plant',
          widget: 'boolean',
          icon: '',
          color: '',
          unit: '',
          decimals: 0,
        },
      },
      createTarget(30, { data: { ...online, revision: 4 } }),
    );
    expect(text).toMatch(/^Plant · Pump · On · The datapoint revision changed/);
    expect(hasWarning).toBe(true);
  });
});

describe('a trigger in words', () => {
  const condition = (key: string, op: string, val: SceneValue, more = {}): SceneCondition => ({
    key,
    op,
    val,
    ...more,
  });
  it.each<[type: number, index: number, condition: SceneCondition, text: string]>([
    [1, 0, condition('value', '==', 1), 'Output 1 · State: On'],
    [1, 0, condition('value', '==', false), 'Output 1 · State: Off'],
    [5, 0, condition('fan', '==', 2), 'Output 1 · Fan: Speed 2'],
    [5, 0, condition('value', '==', 1), 'Output 1 · Cooler on (old condition)'],
    [5, 0, condition('value', '==', 0), 'Output 1 · Cooler off (old condition)'],
    [8, 0, condition('power', '!=', 1234.567), 'Output 1 · Power (W) ≠ 1,234.57 W'],
    [12, 1, condition('value', '==', 1), 'Output 2 · The pulse button has no activity state'],
    [23, 0, condition('fault', '==', 4), 'Output 1 · Fault: 4'],
    [1, 0, condition('value', '!=', 1), 'Output 1 · State ≠ On'],
    [24, 2, condition('value', '==', 2), 'Output 3 · State: Closed'],
    [29, 0, condition('ring_event', '==', true), 'Output 1 · Doorbell rings'],
    [29, 0, condition('ring_event', '==', 1), 'Output 1 · Invalid doorbell event'],
  ])('type %i, channel %i: %j', (type, index, stored, text) => {
    const words = conditionDescription(stored, createTarget(type, { index }));
    expect(words.text.replaceAll('\u200e', '').slice(0, text.length)).toBe(text);
    expect(words.hasWarning).toBe(/no activity|Invalid/.test(text));
  });

  const hot = condition('value', '>', 80, { datapoint_id: datapointID(0), revision: 1 });
  const supply = { title: 'Supply', unit: '°C' };
  it.each<[what: string, data: PlainRecord, device: object, text: string]>([
    ['works', datapoint(supply), {}, 'Supply > 80 °C'],
    ['is offline', datapoint(supply), { is_online: false }, 'Supply > 80 °C · Unknown'],
    [
      'was renamed',
      datapoint({ title: 'Feed', unit: '°C', revision: 2 }),
      {},
      'Feed > 80 °C · The datapoint was changed',
    ],
    [
      'was replaced',
      datapoint({ ...supply, datapoint_id: datapointID(1) }),
      {},
      `Datapoint ${datapointID(0)} > 80 · The exact datapoint was removed`,
    ],
  ])('a datapoint that %s', (_what, data, device, text) => {
    const words = conditionDescription(hot, createTarget(30, { data, ...device }));
    expect(words.text.replaceAll('\u200e', '').slice(0, text.length)).toBe(text);
    expect(words.hasWarning).toBe(text !== 'Supply > 80 °C');
  });

  it('keeps number and unit in their order in a Persian sentence', () => {
    localeStore.setLocale('fa');
    expect(conditionDescription(condition('temp', '<', -5), createTarget(6)).text).toBe(
      '\u200fOutput 1 · \u2068دمای اتاق کمتر از \u200e\u200e−۵°C\u200e\u2069',
    );
    const time = '2026-05-01T15:00:00+00:00';
    expect(timeSummary({ repeat: 4, time })).toMatch(/^ماهانه · [۰-۹]{2}:[۰-۹]{2}$/);
    expect(timeSummary({ repeat: 9, time })).toMatch(/^دستی · /);
  });
});
