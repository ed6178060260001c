import { useRef } from 'react';
import { useIsLong } from '../../ui/use-is-long';
import type { SaleViewModel } from '../view-model/view-model-types';

/**
 * Another draft is there in a moment. Until then the one before stays on screen, out of reach, for a page that
 * empties and fills again flickers under the thumb. Null once the wait is long enough to be told.
 */
export function useHeldView(view: SaleViewModel, isBusy: boolean): SaleViewModel | null {
  const settled = useRef<SaleViewModel | null>(null);
  if (!isBusy) settled.current = view;
  return useIsLong(isBusy) ? null : settled.current;
}
