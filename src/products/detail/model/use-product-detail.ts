import { useMemo, useState } from 'react';
import { loadStockSyncTrustByVariant } from '../../../inventory/stock-trust';
import { useCurrentCapabilities } from '../../../session/use-current-capabilities';
import { useCurrentStore } from '../../../session/use-current-store';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveQuery } from '../../../ui/use-live-query';
import { loadProductDetail } from './load-product-detail';
import { buildProductDetail, type ProductDetail } from './product-detail';

export interface ProductDetailReading {
  /** Undefined until it has been read, null when there is no such product. */
  detail: ProductDetail | null | undefined;
  hasFailed: boolean;
  retry: () => void;
}

/** What the server confirms as quickly as this is no news: a notice would only make the page jump twice. */
const settledWithinMs = 2_000;

/** The screen is made anew for each product, so none is shown with the records of another. */
export function useProductDetail(productId: string): ProductDetailReading {
  const { isOwner } = useCurrentCapabilities();
  const { locale } = useLocale();
  const currentStore = useCurrentStore();
  const [attempt, setAttempt] = useState(1);
  const trustByVariant = useLiveQuery(() => loadStockSyncTrustByVariant(), [], null, settledWithinMs);
  const loaded = useLiveQuery(async () => {
    if (currentStore === undefined) return undefined;
    const records = await loadProductDetail(productId, currentStore, isOwner).catch(() => 'failed' as const);
    return { attempt, isOwner, records };
  }, [productId, currentStore, isOwner, attempt]);

  const detail = useMemo(() => {
    if (!loaded || loaded.records === 'failed' || !trustByVariant) return undefined;
    return loaded.records && buildProductDetail(loaded.records, trustByVariant, loaded.isOwner, locale);
  }, [loaded, trustByVariant, locale]);
  return {
    detail,
    hasFailed: loaded?.attempt === attempt && loaded.records === 'failed',
    retry: () => setAttempt((last) => last + 1),
  };
}
