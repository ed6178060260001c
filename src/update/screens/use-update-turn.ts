import { useSyncExternalStore } from 'react';
import { isAnySheetOpen, subscribeToSheets } from '../../ui/scroll-lock';

/** A required update closes the till, but not over a sheet: what is typed there would be gone with it. */
export function useUpdateTurn(isRequired: boolean): boolean {
  return useSyncExternalStore(subscribeToSheets, () => isRequired && !isAnySheetOpen());
}
