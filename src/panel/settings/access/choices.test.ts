import { expect, it } from 'vitest';
import { panelText } from '../../../i18n/panelText';
import { choicesOf } from './choices';

const rooms = [
  { pk: 10, name: 'Hall' },
  { pk: 11, name: 'Roof' },
];

it('offers what is there, and shows what was chosen and is gone', () => {
  expect(choicesOf(rooms, ['7', '11'], 'missingRoom')).toEqual([
    { id: '10', label: 'Hall', isChosen: false },
    { id: '11', label: 'Roof', isChosen: true },
    { id: '7', label: `${panelText('missingRoom')} (7)`, isChosen: true },
  ]);
});

it('takes nothing for gone before the home was read', () => {
  expect(choicesOf(undefined, ['7'], 'missingRoom')).toEqual([]);
});
