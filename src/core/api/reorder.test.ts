import { expect, it } from 'vitest';
import { type Move, moveListItem, type OrderBody, reorder } from './reorder';

it.each([
  [0, 2, ['b', 'c', 'a']],
  [2, 0, ['c', 'a', 'b']],
  [1, 1, ['a', 'b', 'c']],
  [-1, 1, ['a', 'b', 'c']],
  [0, 3, ['a', 'b', 'c']],
  [1.5, 0, ['a', 'b', 'c']],
])('moves an element from %d to %d', (from, to, expected) => {
  expect(moveListItem(['a', 'b', 'c'], from, to)).toEqual(expected);
});

/** A service that carries out the next requests so many times each, and whose replies may get lost. */
function serve(order: string, times: number[], isLost = false) {
  let list = order.split('');
  const sent: OrderBody[] = [];
  const read = async () => ({ ok: true, data: list.map((pk) => ({ pk })) }) as const;
  const send = async (body: OrderBody) => {
    sent.push(body);
    for (let count = times.shift() ?? 1; count > 0; count -= 1) {
      list = moveListItem(list, body.item, body.index);
    }
    if (isLost) return { ok: false, problem: 'CONNECTION_ERROR', data: null } as const;
    return { ok: true, data: {} } as const;
  };
  return { sent, move: (move: Move) => reorder({ read, send }, move), list: () => list.join('') };
}

it.each<[string, string, Move, number[], string]>([
  ['to the front', 'abcd', { item: 'c', before: ['a'] }, [], 'cabd'],
  ['to the end', 'abcd', { item: 'a', before: [] }, [], 'bcda'],
  ['by one place', 'abcd', { item: 'b', before: ['a'] }, [], 'bacd'],
  [
    'before the next, when its neighbour has gone',
    'abcd',
    { item: 'd', before: ['x', 'b'] },
    [],
    'adbc',
  ],
  ['by one place, twice', 'abcd', { item: 'b', before: ['a'] }, [2], 'bacd'],
  ['by two places, three times', 'abcd', { item: 'a', before: ['d'] }, [3], 'bcad'],
  ['far, three times', 'abcd', { item: 'd', before: ['a'] }, [3], 'dabc'],
  ['far, twice', 'abcd', { item: 'd', before: ['a'] }, [2], 'dabc'],
  ['far, twice, and the repair twice too', 'abcd', { item: 'd', before: ['a'] }, [2, 2], 'dabc'],
])('moves an entry %s', async (_, order, move, times, expected) => {
  const service = serve(order, times);
  expect(await service.move(move)).toMatchObject({ ok: true });
  expect(service.list()).toBe(expected);
});

it('believes the list and not a lost reply', async () => {
  expect(await serve('abc', [1], true).move({ item: 'c', before: ['a'] })).toMatchObject({
    ok: true,
  });
  expect(await serve('abc', [0], true).move({ item: 'c', before: ['a'] })).toMatchObject({
    ok: false,
  });
});

it('sends nothing for what stands there already, or has gone', async () => {
  const service = serve('abc', []);
  expect(await service.move({ item: 'a', before: ['b'] })).toMatchObject({ ok: true });
  expect(await service.move({ item: 'x', before: ['b'] })).toMatchObject({ status: 404 });
  expect(service.sent).toEqual([]);
});
