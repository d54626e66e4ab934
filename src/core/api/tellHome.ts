import type { ApiResponse } from './response';

/** The reply to one's own change is news of the home like any other. */
export async function tellHome(
  change: Promise<ApiResponse>,
  tell: (data: unknown) => void,
): Promise<ApiResponse> {
  const reply = await change;
  if (reply.ok) tell(reply.data);
  return reply;
}
