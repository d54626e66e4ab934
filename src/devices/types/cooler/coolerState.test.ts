import { expect, it } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import {
  COOLER_CONTROLS,
  coolerControlPatch,
  coolerSceneDesiredState,
  isCommandOf,
} from './coolerState';

it.each<[PlainRecord, (PlainRecord | null)[]]>([
  [{ pump: 0, fan: 0 }, [{ pump: 1 }, { fan: 1 }, { fan: 2 }]],
  [{ pump: 1, fan: 2 }, [{ pump: 0 }, { fan: 1 }, { fan: 0 }]],
  [{ pump: 1, fan: 1 }, [{ pump: 0 }, { fan: 0 }, { fan: 2 }]],
  [{ pump: 1 }, [null, null, null]],
  [{ pump: true, fan: 1 }, [null, null, null]],
])('with %j the pump, the low and the high fan send', (data, patches) => {
  expect(COOLER_CONTROLS.map((control) => coolerControlPatch(data, control))).toEqual(patches);
});

it.each<[PlainRecord, PlainRecord, string[]]>([
  [{ fan: 0 }, { pump: 0, fan: 2 }, ['home.coolerFanHigh']],
  [{ fan: 0 }, { pump: 0, fan: 1 }, ['home.coolerFanLow']],
  [{ fan: 1 }, { pump: 0, fan: 2 }, ['home.coolerFanLow']],
  [{ pump: 0 }, { pump: 1, fan: 2 }, ['home.coolerPump']],
  [{ fan: 0 }, { pump: 0, fan: 0 }, []],
])('the command %j to a cooler at %j shows on', (patch, data, labels) => {
  const shown = COOLER_CONTROLS.filter((control) => isCommandOf(data, control, patch));
  expect(shown.map(({ label }) => label)).toEqual(labels);
});

it.each<[unknown, unknown]>([
  [{ data: { pump: 1, fan: 1, value: 1 } }, { pump: 1, fan: 1 }],
  [{ data: { value: 0 } }, { pump: 0, fan: 0 }],
  [
    { value: 0, data: {} },
    { pump: 0, fan: 0 },
  ],
  [{ value: 1, data: {} }, null],
  [{ data: { pump: 1 } }, null],
  [{ data: { pump: '1', fan: 0 } }, null],
  [[], null],
  [undefined, null],
])('a scene with %j makes of a cooler %j', (action, state) => {
  expect(coolerSceneDesiredState(action)).toEqual(state);
});
