import { lastKnownLocation } from '../../platform/location';
import { STARTUP_TIMEOUTS } from './states';
import { withTimeout } from './withTimeout';

/** The last known position, or nothing. Never asks for a permission and never fails. */
export async function getLocation({
  timeoutMs = STARTUP_TIMEOUTS.LOCATION_MS,
}: { timeoutMs?: number } = {}): Promise<unknown> {
  try {
    return (await withTimeout(lastKnownLocation(), timeoutMs, 'LOCATION_TIMEOUT')) ?? undefined;
  } catch {
    return undefined;
  }
}
