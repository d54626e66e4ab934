import type { ApiResponse } from '../../core/api/response';

export interface OrderMutation<Order> {
  /** The order that was shown before the change. */
  snapshot: Order;
  optimistic: Order;
  /** Shows an order. */
  apply: (order: Order) => void;
  request: () => Promise<ApiResponse>;
  /** Reads the saved order back. */
  refresh?: () => Promise<unknown>;
  /** Reads the true order after a refusal. */
  recover?: () => Promise<unknown>;
  onFailure?: () => void;
  /** Whether the list is still there and this is its latest change. */
  isCurrent?: () => boolean;
}

export type OrderResult = 'saved' | 'recovered' | 'cancelled';

/** Shows the new order at once, and the old one again when the service refuses it. */
export async function runOrderMutation<Order>({
  snapshot,
  optimistic,
  apply,
  request,
  refresh,
  recover,
  onFailure,
  isCurrent = () => true,
}: OrderMutation<Order>): Promise<OrderResult> {
  if (!isCurrent()) return 'cancelled';
  apply(optimistic);
  const response = await quietly(request);
  if (!isCurrent()) {
    // Whoever has left hears of a refusal all the same.
    if (!response?.ok && !response?.cancelled) onFailure?.();
    return 'cancelled';
  }
  if (response?.ok) {
    await quietly(refresh);
    return isCurrent() ? 'saved' : 'cancelled';
  }
  apply(snapshot);
  await quietly(recover);
  if (!isCurrent()) return 'cancelled';
  onFailure?.();
  return 'recovered';
}

async function quietly<T>(work?: () => Promise<T>): Promise<T | undefined> {
  try {
    return await work?.();
  } catch {
    return undefined;
  }
}
