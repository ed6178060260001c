import { useMemo } from 'react';
import type { CatalogProductOption } from '../../catalog/product-picker/picker-options';
import { loadCurrentGoods, withProducts } from '../../store/figures/current-goods';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { type Catalogue, catalogProductOptions } from './catalog-product-options';

/** The current goods, and the product that is asked for, archived as it may be. A form reads them while it is open. */
export function useCatalogue(productId: string | null = null): Catalogue | undefined {
  return useLiveQuery(() => loadCatalogue(productId), [productId]);
}

/** Read together with the form, so that they are there when its picker rises. */
export function useCatalogProductOptions(): readonly CatalogProductOption[] {
  const { locale } = useLocale();
  const catalogue = useCatalogue();
  return useMemo(() => (catalogue ? catalogProductOptions(catalogue, locale) : []), [catalogue, locale]);
}

async function loadCatalogue(productId: string | null): Promise<Catalogue> {
  const pendingChanges = await loadOverlayPendingChanges();
  const current = await loadCurrentGoods(pendingChanges);
  const { products, variants } = await withProducts([productId], current, pendingChanges);
  return { products, productVariants: variants };
}
