import { beforeEach, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { createListOrder } from './createListOrder';

const [hall, kitchen, attic] = ['hall', 'kitchen', 'attic'];
const saved: ApiResponse = { ok: true, data: {} };
const refused: ApiResponse = { ok: false, problem: 'CLIENT_ERROR', data: null };

let answer: (response: ApiResponse) => void;
const ports = {
  save: vi.fn(() => new Promise<ApiResponse>((resolve) => (answer = resolve))),
  readBack: vi.fn(async () => {}),
  reload: vi.fn(async () => ({ ok: true })),
  onUnseenFailure: vi.fn(),
};

let order: ReturnType<typeof createListOrder>;
const names = () => order.getSnapshot().items;

beforeEach(() => {
  vi.clearAllMocks();
  order = createListOrder([hall, kitchen, attic], ports);
});

it('shows the new order at once and ignores lists from before it was saved', async () => {
  const move = order.move(2, 1);
  expect(ports.save).toHaveBeenCalledWith({ item: 'attic', before: ['kitchen'] });
  expect(names()).toEqual(['hall', 'attic', 'kitchen']);

  order.take([hall, kitchen, attic]);
  answer(saved);
  await move;
  expect(names()).toEqual(['hall', 'attic', 'kitchen']);
  expect(order.getSnapshot()).toMatchObject({ reorderBusy: false, reorderFailed: false });
});

it('shows what the home lists once the new order is saved', async () => {
  ports.readBack.mockImplementationOnce(async () => order.take([attic, hall]));
  const move = order.move(0, 1);
  answer(saved);
  await move;
  expect(names()).toEqual(['attic', 'hall']);
});

it('puts the old order back when the service refuses, until the true one has been read', async () => {
  const move = order.move(0, 2);
  answer(refused);
  await move;
  expect(names()).toEqual(['hall', 'kitchen', 'attic']);
  expect(order.getSnapshot()).toMatchObject({ reorderBusy: false, reorderFailed: true });
  expect(ports.onUnseenFailure).not.toHaveBeenCalled();

  ports.reload.mockResolvedValueOnce({ ok: false });
  await order.retry();
  expect(order.getSnapshot().reorderFailed).toBe(true);
  await order.retry();
  expect(order.getSnapshot().reorderFailed).toBe(false);
});

it('saves one change at a time, and none that changes nothing', async () => {
  await Promise.all([order.move(1, 1), order.move(0, -1), order.move(2, 3)]);
  expect(ports.save).not.toHaveBeenCalled();
  void order.move(0, 1);
  await order.move(1, 2);
  expect(ports.save).toHaveBeenCalledOnce();
});

it('tells of a refusal after it was closed too', async () => {
  const move = order.move(0, 1);
  order.close();
  answer(refused);
  await move;
  expect(ports.onUnseenFailure).toHaveBeenCalledOnce();
  expect(ports.reload).not.toHaveBeenCalled();
});
