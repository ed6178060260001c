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
  return await locks.request(name, () => work());
}
