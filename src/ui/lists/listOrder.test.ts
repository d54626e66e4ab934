import { expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { runOrderMutation } from './listOrder';

const saved: ApiResponse = { ok: true, data: {} };
const refused: ApiResponse = { ok: false, problem: 'CLIENT_ERROR', data: null };

function mutate(request: () => Promise<ApiResponse>, isCurrent = () => true) {
  const shown: string[] = [];
  const onFailure = vi.fn();
  const result = runOrderMutation({
    snapshot: 'old',
    optimistic: 'new',
    apply: (order) => shown.push(order),
    request,
    refresh: () => Promise.reject(new Error('offline')),
    recover: () => Promise.reject(new Error('offline')),
    onFailure,
    isCurrent,
  });
  return { result, shown, onFailure };
}

it('keeps the new order once it is saved, even when it cannot be read back', async () => {
  const { result, shown, onFailure } = mutate(async () => saved);
  expect(shown).toEqual(['new']);
  await expect(result).resolves.toBe('saved');
  expect([shown, onFailure.mock.calls]).toEqual([['new'], []]);
});

it.each<[string, () => Promise<ApiResponse>]>([
  ['refuses', async () => refused],
  ['cannot be asked', () => Promise.reject(new Error('broken'))],
])('puts the old order back when the service %s', async (_, request) => {
  const { result, shown, onFailure } = mutate(request);
  await expect(result).resolves.toBe('recovered');
  expect(shown).toEqual(['new', 'old']);
  expect(onFailure).toHaveBeenCalledOnce();
});

it('tells of a refusal, and changes nothing more, once the list has gone', async () => {
  const isCurrent = vi.fn().mockReturnValueOnce(true).mockReturnValue(false);
  const { result, shown, onFailure } = mutate(async () => refused, isCurrent);
  await expect(result).resolves.toBe('cancelled');
  expect([shown, onFailure.mock.calls]).toEqual([['new'], [[]]]);
});
