import type { ApiResponse } from '../core/api/response';
import { toAsciiDigits } from '../i18n/digits';

/** The service refuses a wrong password like any other wrong input. */
const isRefused = ({ ok, status }: ApiResponse) => !ok && status === 400;

/**
 * Asks with an account's password as it was typed. Where a password is chosen its digits are kept as Latin
 * ones, so a refused one is tried once more with those. If that is refused too, the first refusal counts.
 */
export async function withEnteredPassword(
  typed: string,
  ask: (password: string) => Promise<ApiResponse>,
): Promise<ApiResponse> {
  const reply = await ask(typed);
  const latin = toAsciiDigits(typed);
  if (latin === typed || !isRefused(reply)) return reply;
  const second = await ask(latin);
  return isRefused(second) ? reply : second;
}
