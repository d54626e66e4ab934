/**
 * Settles like the operation, or rejects with the reason after `ms`. The operation runs on: what it
 * brings when nobody waits any more goes to `onLate`.
 */
export function withTimeout<T>(
  operation: T | Promise<T>,
  ms: number,
  reason: string | Error = 'TIMEOUT',
  onLate?: (result: T) => unknown,
): Promise<T> {
  return new Promise((resolve, reject) => {
    let isLate = false;
    const timer = setTimeout(() => {
      isLate = true;
      reject(typeof reason === 'string' ? new Error(reason) : reason);
    }, ms);
    Promise.resolve(operation)
      .then((result) => (isLate ? onLate?.(result) : resolve(result)), reject)
      .finally(() => clearTimeout(timer));
  });
}
