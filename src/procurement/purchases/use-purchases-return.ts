// Whoever comes back from a purchase or a supplier finds the purchases as he left them.
import { useLayoutEffect, useState } from 'react';
import { useLatest } from '../../ui/use-latest';
import { useScrollReturn } from '../../ui/use-scroll-return';
import type { FilterChoice } from './filters/use-purchase-filters';
import type { ListChoice } from './use-purchase-list';
import type { ReceivingChoice } from './use-receiving';

export interface PurchasesChoice {
  filters: FilterChoice;
  list: ListChoice;
  receiving: ReceivingChoice;
}

let left: { visit: string; choice: PurchasesChoice; scrollY: number } | null = null;

/** Nothing when the purchases are opened anew. */
export function useReturnedChoice(visit: string): Partial<PurchasesChoice> {
  const [returned] = useState(() => (left?.visit === visit ? left : null));
  useScrollReturn(returned?.scrollY ?? null, true);
  return returned?.choice ?? {};
}

export function useKeptChoice(visit: string, choice: PurchasesChoice): void {
  const latest = useLatest(choice);
  useLayoutEffect(
    () => () => {
      const { filters, list, receiving } = latest.current;
      left = {
        visit,
        // Without the rows that it led to.
        choice: {
          filters: { supplierId: filters.supplierId, period: filters.period },
          list: { query: list.query, state: list.state },
          receiving: { view: receiving.view, query: receiving.query, supplierId: receiving.supplierId },
        },
        scrollY: window.scrollY,
      };
    },
    [visit, latest],
  );
}
