import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '../../i18n/i18n';
import { liveHome } from '../family/liveHome';
import { registerNoticePresenter } from '../notices';
import { CANCELLED } from './http';
import type { ApiResponse } from './response';
import { createWrite } from './write';

const notices = vi.fn();
registerNoticePresenter(({ message, description }) => notices(message, description));
i18n.locale = 'en';

const home = { pk: 1, name: 'Home', zones: [] };

let answer: (reply: ApiResponse) => void;
const endpoint = vi.fn((_pk: number) => new Promise<ApiResponse>((resolve) => (answer = resolve)));
const refused: ApiResponse = {
  ok: false,
  status: 400,
  problem: 'CLIENT_ERROR',
  data: { error: 'Too late.' },
};
const lost: ApiResponse = { ok: false, status: null, problem: 'CONNECTION_ERROR', data: null };

let isMine = true;
const open = () =>
  createWrite(endpoint, { action: 'Delete', name: 'Hall', isAllowed: () => isMine });

beforeEach(() => {
  vi.clearAllMocks();
  isMine = true;
  liveHome.takeHome(home, liveHome.moment());
  liveHome.show({ isShown: true, isConfirmed: true });
});

it('tells of a failure on the screen that asked, while it is looked at', async () => {
  const write = open();
  write.watch();
  const reply = write.request(5);
  expect(write.getSnapshot().loading).toBe(true);
  await vi.waitFor(() => expect(endpoint).toHaveBeenCalledWith(5));
  answer(refused);
  expect(await reply).toMatchObject({ ok: false, data: { error: 'Too late.' } });
  expect(write.getSnapshot()).toEqual({ loading: false, errorMessage: 'Too late.' });
  expect(notices).not.toHaveBeenCalled();
});

it.each<[string, ApiResponse, string[][]]>([
  ['refused', refused, [['Not done: Delete “Hall”', 'Too late.']]],
  ['lost', lost, [['Perhaps not done: Delete “Hall”', 'Communication was not established.']]],
  ['dropped with its session', CANCELLED, []],
  ['done', { ok: true, data: {} }, []],
])('goes on when the person leaves, and tells wherever they are: %s', async (_, end, told) => {
  const write = open();
  const leave = write.watch();
  const reply = write.request(5);
  await vi.waitFor(() => expect(endpoint).toHaveBeenCalled());
  leave();
  answer(end);
  expect(await reply).toMatchObject({ ok: end.ok });
  expect(notices.mock.calls).toEqual(told);
  // Who comes back is not told again.
  expect(write.getSnapshot()).toEqual({ loading: false, errorMessage: null });
});

it('sends nothing without the right, nor while nobody can tell whether it holds', async () => {
  vi.useFakeTimers();
  const write = open();
  write.watch();
  isMine = false;
  expect(await write.request(5)).toMatchObject({ status: 403 });
  liveHome.show({ isShown: true, isConfirmed: false });
  const reply = write.request(5);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await reply).toMatchObject({ data: { error: i18n.t('error.homeUnread') } });
  expect(endpoint).not.toHaveBeenCalled();
  vi.useRealTimers();
});
