import { useEffect, useMemo, useState } from 'react';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import {
  indexVariantRows,
  type KnownVariantRows,
  searchVariantRows,
  variantRowMaker,
} from '../../catalog/variant-picker-rows';
import { lazily } from '../../domain/format/lazily';
import type { MoneyConfig } from '../../domain/format/money';
import type { SaleType } from '../../domain/records/sales';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { UiLocale } from '../../domain/text/translate';
import { resolveStockSources } from '../../inventory/stock-figures';
import { pauseBehindScreen, untilIdle, whenIdle, workInSteps } from '../../platform/idle';
import { useLiveQuery } from '../../ui/use-live-query';
import { loadVariantPickerCatalog } from './sale-page-records';

/**
 * The rows of the goods picker, null until the catalogue is there. It is read once the page has come to rest and
 * followed from then on, so that the picker opens at once.
 */
export function useVariantPickerRows({
  isOpen,
  isPageReady,
  currentStore,
  query,
  saleType,
  locale,
  moneyConfig,
}: {
  isOpen: boolean;
  isPageReady: boolean;
  currentStore: LocalCurrentStoreContext | null | undefined;
  query: string;
  saleType: SaleType;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
}): VariantPickerRow[] | null {
  const isWanted = useOnceIdle(isPageReady, isOpen);
  const catalog = useLiveQuery(
    async () => (isWanted && currentStore !== undefined ? loadVariantPickerCatalog(currentStore) : null),
    [isWanted, currentStore],
    null,
  );
  const [known] = useState<KnownVariantRows>(() => new Map());
  const sourcesOf = useMemo(
    () =>
      lazily(() => catalog && { ...catalog, ...resolveStockSources(catalog), saleType, locale, moneyConfig }),
    [catalog, saleType, locale, moneyConfig],
  );
  const indexRows = useMemo(
    () =>
      lazily(() => {
        const sources = sourcesOf();
        return sources && indexVariantRows(sources, known);
      }),
    [sourcesOf, known],
  );
  // After a sale the next customer waits already: his goods are found at once.
  useEffect(() => {
    let isWanted = true;
    void prepareRows();
    return () => {
      isWanted = false;
    };

    async function prepareRows() {
      await untilIdle(2_000);
      const sources = isWanted && sourcesOf();
      if (!sources) return;
      const rest = () => pauseBehindScreen().then(() => isWanted);
      await workInSteps(sources.products, variantRowMaker(sources, known), rest);
      if (isWanted) indexRows();
    }
  }, [sourcesOf, indexRows, known]);
  return useMemo(() => {
    const index = isOpen ? indexRows() : null;
    return index && searchVariantRows(index, query);
  }, [isOpen, indexRows, query]);
}

/** Stays true from the first moment in which the phone has nothing else to do, or the answer is needed. */
function useOnceIdle(mayStart: boolean, isNeeded: boolean): boolean {
  const [isDue, setDue] = useState(false);
  if (isNeeded && !isDue) setDue(true);
  useEffect(() => {
    if (!mayStart || isDue) return;
    return whenIdle(() => setDue(true), 5_000);
  }, [mayStart, isDue]);
  return isDue;
}
