import { useState } from 'react';
import { isSameJsonValue } from '../domain/commands/sync-records';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import { computeCurrentStoreContext } from '../store/store-context';
import { useLiveQuery } from '../ui/use-live-query';

/**
 * The store at work, undefined until it is known. It is worked out again at every sync, but stays the same object as
 * long as it says the same, so that what is read for it is not read again.
 */
export function useCurrentStore(
  readAhead?: LocalCurrentStoreContext | null,
): LocalCurrentStoreContext | null | undefined {
  const newest = useLiveQuery(() => computeCurrentStoreContext(), [], readAhead);
  const [current, setCurrent] = useState(newest);
  if (newest !== undefined && newest !== current && !saysTheSame(newest, current)) setCurrent(newest);
  return current;
}

function saysTheSame(left: LocalCurrentStoreContext | null, right: typeof left | undefined): boolean {
  return Boolean(left && right) && isSameJsonValue({ ...left, updatedAt: 0 }, { ...right, updatedAt: 0 });
}
