import { expect, it } from 'vitest';
import { createViewChoice } from './createViewChoice';

function choiceOver(stored: Record<string, unknown>) {
  const late: (() => void)[] = [];
  const choice = createViewChoice(
    {
      get: (key) => new Promise((resolve) => late.push(() => resolve(stored[key]))),
      set: async (key, value) => void (stored[key] = value),
    },
    (familyID) => `view_${familyID}`,
  );
  return { choice, stored, answer: (position: number) => late[position]?.() };
}

it.each([
  ['devices', 'devices'],
  ['cellar', 'zones'],
  [null, 'zones'],
])('opens a home that was left in %j with %s', async (stored, view) => {
  const { choice, answer } = choiceOver({ view_1: stored });
  const read = choice.load('1');
  expect(choice.getSnapshot().view).toBeNull();
  answer(0);
  await read;
  expect(choice.getSnapshot()).toEqual({ familyID: '1', view });
});

it('drops a read that another home or a choice overtook', async () => {
  const { choice, stored, answer } = choiceOver({ view_1: 'devices', view_2: 'zones' });
  const reads = [choice.load('1'), choice.load('2')];
  choice.change('2', 'floorPlan');
  answer(1);
  answer(0);
  await Promise.all(reads);
  expect(choice.getSnapshot()).toEqual({ familyID: '2', view: 'floorPlan' });
  expect(stored['view_2']).toBe('floorPlan');
});
