/** Fails or answers after the time with what `late` gives; what comes later is ignored. */
export function within<Result>(limitMs: number, work: Promise<Result>, late: () => Result): Promise<Result> {
  return new Promise((resolve, reject) => {
    const timer = window.setTimeout(() => {
      try {
        resolve(late());
      } catch (error) {
        reject(error);
      }
    }, limitMs);
    work.then(resolve, reject).finally(() => window.clearTimeout(timer));
  });
}
