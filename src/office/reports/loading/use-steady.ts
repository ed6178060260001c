import { useState } from 'react';
import { isSameJsonValue } from '../../../domain/commands/sync-records';

/** The same object as long as it says the same, so that what is read for it is not read again. */
export function useSteady<Value>(newest: Value): Value {
  const [steady, setSteady] = useState(newest);
  if (newest === steady || isSameJsonValue(newest, steady)) return steady;
  setSteady(newest);
  return newest;
}
