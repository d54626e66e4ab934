import { describe, expect, it } from 'vitest';
import {
  clampCurtainDuration,
  curtainDurationStepForHold,
  parseCurtainDurationInput,
} from './curtainDuration';
import { type CurtainLayout, curtainParts, isMoving, quickCommands } from './curtainLayout';
import { draftOf, stepBy, typeInto } from './durationDraft';

describe('travel time', () => {
  it.each([
    ['۳۰', 30],
    ['٣٠', 30],
    [' 45 ', 45],
    ['300', 300],
    ...['0', '301', '0030', '4.5', '-3', '12s', ''].map((text): [string, null] => [text, null]),
  ])('reads "%s" as %j', (text, seconds) => expect(parseCurtainDurationInput(text)).toBe(seconds));

  it.each<[unknown, number]>([
    [0, 1],
    [2.5, 3],
    [300.4, 300],
    [301, 300],
    ['45', 45],
    [undefined, 1],
    ['long', 1],
  ])('brings %j to %i', (value, seconds) => expect(clampCurtainDuration(value)).toBe(seconds));

  it('steps farther the longer a button is held', () => {
    expect([0, 1199, 1200, 2599, 2600].map(curtainDurationStepForHold)).toEqual([1, 1, 5, 5, 10]);
  });

  it('counts steps from the last duration that was typed', () => {
    const typing = typeInto(typeInto(draftOf(60), '12'), '');
    expect(typing).toMatchObject({ text: '', seconds: 12 });
    expect(stepBy(typing, 1)).toMatchObject({ text: '13', seconds: 13 });
    expect(stepBy(draftOf(298), 10).seconds).toBe(300);
  });
});

/** Each control of the card as its channel and what it sends. */
function cardOf(channels: number, layout: CurtainLayout) {
  const all = Array.from({ length: channels }, (_, index) => ({ index, data: {} }));
  return quickCommands(curtainParts(all, layout)).map((item) =>
    'toggle' in item
      ? `${item.toggle.index}: switch`
      : `${item.curtain.channel.index}: ${item.command.icon} ${item.command.value}`,
  );
}

it.each<[string, number, CurtainLayout, string[]]>([
  ['one curtain with its stop', 1, {}, ['0: curtains 1', '0: stop 0', '0: curtains-closed 2']],
  [
    'the ways of two that hang differently',
    2,
    { orientations: ['horizontal-reverse', 'vertical'] },
    ['0: arrow-left 2', '0: arrow-right 1', '1: arrow-up 1', '1: arrow-down 2'],
  ],
  [
    'the first two of three',
    3,
    { orientations: ['vertical'] },
    ['0: arrow-up 1', '0: arrow-down 2', '1: arrow-up 1', '1: arrow-down 2'],
  ],
  [
    'two switches and the blind beside them',
    3,
    {
      curtainChannelIndices: [2],
      toggleChannelIndices: [0, 1],
      orientations: ['horizontal'],
    },
    ['0: switch', '1: switch', '2: arrow-left 1', '2: arrow-right 2'],
  ],
  ['nothing without channels', 0, {}, []],
])('a card shows %s', (_, channels, layout, controls) => {
  expect(cardOf(channels, layout)).toEqual(controls);
});

it('moves only when it says so', () => {
  const moving = [1, '2', 0, undefined, null, '', 'up', 3].map((value) =>
    isMoving({ data: { value } }),
  );
  expect(moving).toEqual([true, true, false, false, false, false, false, false]);
});
