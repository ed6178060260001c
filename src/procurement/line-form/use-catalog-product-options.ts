import { useMemo } from 'react';
import type { CatalogProductOption } from '../../catalog/product-picker/picker-options';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadLocalProducts, loadLocalProductVariants } from '../../store/table-readers';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { type Catalogue, catalogProductOptions } from './catalog-product-options';

/** A form reads it while it is open. */
export function useCatalogue(): Catalogue | undefined {
  return useLiveQuery(loadCatalogue, []);
}

/** Read together with the form, so that they are there when its picker rises. */
export function useCatalogProductOptions(): readonly CatalogProductOption[] {
  const { locale } = useLocale();
  const catalogue = useCatalogue();
  return useMemo(() => (catalogue ? catalogProductOptions(catalogue, locale) : []), [catalogue, locale]);
}

async function loadCatalogue(): Promise<Catalogue> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [products, productVariants] = await Promise.all([
    loadLocalProducts(pendingChanges),
    loadLocalProductVariants(pendingChanges),
  ]);
  return { products, productVariants };
}
