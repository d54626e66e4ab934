interface Limit<T> {
  late: () => Error;
  /** The result came after all, when nobody waited for it any more. */
  onLate: (result: T) => unknown;
}

/** Gives up waiting for `work` after so many milliseconds. */
export function within<T>(
  milliseconds: number,
  work: () => Promise<T>,
  { late, onLate }: Limit<T>,
): Promise<T> {
  return new Promise((resolve, reject) => {
    let isLate = false;
    const timer = setTimeout(() => {
      isLate = true;
      reject(late());
    }, milliseconds);
    Promise.resolve()
      .then(work)
      .then((result) => (isLate ? onLate(result) : resolve(result)), reject)
      .finally(() => clearTimeout(timer));
  });
}
