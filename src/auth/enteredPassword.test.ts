import { expect, it } from 'vitest';
import type { ApiResponse } from '../core/api/response';
import { withEnteredPassword } from './enteredPassword';

const accepted: ApiResponse = { ok: true, status: 200, data: {} };
const failed = (status: number | null, error = ''): ApiResponse => ({
  ok: false,
  status,
  problem: 'CLIENT_ERROR',
  data: { error },
});
const wrong = failed(400, 'wrong');
const offline = failed(null);

it.each<[string, string, ApiResponse[], string[], ApiResponse]>([
  ['opens as it was typed', 'رمز۱۲۳', [accepted], ['رمز۱۲۳'], accepted],
  ['opens with Latin digits', 'رمز۱۲٣', [wrong, accepted], ['رمز۱۲٣', 'رمز123'], accepted],
  ['is told as refused once', '۱۲۳۴۵', [wrong, failed(400, 'again')], ['۱۲۳۴۵', '12345'], wrong],
  ['may be right, but nobody answered', '۱۲۳۴۵', [wrong, offline], ['۱۲۳۴۵', '12345'], offline],
  ['has no other digits', '12345', [wrong], ['12345'], wrong],
  ['was not found wrong', '۱۲۳۴۵', [failed(429)], ['۱۲۳۴۵'], failed(429)],
  ['was not heard', '۱۲۳۴۵', [offline], ['۱۲۳۴۵'], offline],
])('an entered password that %s: %s', async (_, typed, answers, tried, outcome) => {
  const asked: string[] = [];
  const reply = await withEnteredPassword(typed, async (password) => {
    asked.push(password);
    return answers[asked.length - 1]!;
  });
  expect(asked).toEqual(tried);
  expect(reply).toEqual(outcome);
});
