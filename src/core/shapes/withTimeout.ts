/** Settles like the operation, or rejects with the label after `ms`. The operation runs on. */
export function withTimeout<T>(
  operation: T | Promise<T>,
  ms: number,
  label = 'TIMEOUT',
): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(label)), ms);
    Promise.resolve(operation)
      .then(resolve, reject)
      .finally(() => clearTimeout(timer));
  });
}
