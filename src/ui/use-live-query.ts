import { useLiveQuery as useDexieLiveQuery } from 'dexie-react-hooks';

/**
 * Reads again whenever a table changes that the last read has touched. The database library only follows a reader
 * past its first wait when it is handed an async function, which every reader is here.
 */
export function useLiveQuery<Result>(
  read: () => Result | Promise<Result>,
  dependencies?: readonly unknown[],
): Result | undefined;
export function useLiveQuery<Result, Initial>(
  read: () => Result | Promise<Result>,
  dependencies: readonly unknown[],
  beforeFirstResult: Initial,
): Result | Initial;
export function useLiveQuery<Result>(
  read: () => Result | Promise<Result>,
  dependencies: readonly unknown[] = [],
  beforeFirstResult?: unknown,
): unknown {
  return useDexieLiveQuery(async () => await read(), [...dependencies], beforeFirstResult);
}
