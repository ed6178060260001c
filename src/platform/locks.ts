let heldCount = 0;

export const isLockHeldHere = () => heldCount > 0;

/**
 * Runs the work while no other window of the app holds the lock of this name. Not re-entrant: the holder that
 * asks for the same name again waits for itself.
 */
export async function withCrossTabLock<Result>(
  name: string,
  work: () => Result | Promise<Result>,
): Promise<Result> {
  const locks: LockManager | undefined = globalThis.navigator?.locks;
  if (!locks) {
    throw new Error(
      'Этот браузер не поддерживает безопасную межвкладочную синхронизацию. Обновите приложение или браузер.',
    );
  }
  let underWay: Promise<Result> | undefined;
  const countedWork = async () => {
    heldCount += 1;
    try {
      return await work();
    } finally {
      heldCount -= 1;
    }
  };
  try {
    return await locks.request(name, () => {
      underWay = countedWork();
      return underWay;
    });
  } catch (error) {
    // Whoever comes back to a page that he had left in Safari reads that the lock is lost, also when the work was done.
    if (!underWay) throw error;
    return underWay;
  }
}
