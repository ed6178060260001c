import { useMemo, useState } from 'react';
import type { ProductHistory } from '../../../catalog/summary/product-history';
import { loadStockSyncTrustByVariant } from '../../../inventory/stock-trust';
import { useCurrentCapabilities } from '../../../session/use-current-capabilities';
import { useCurrentStore } from '../../../session/use-current-store';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveQuery } from '../../../ui/use-live-query';
import { loadProductDetail } from './load-product-detail';
import { buildProductDetail, type ProductDetail } from './product-detail';
import { useProductHistory } from './use-product-history';

export interface ProductDetailReading {
  /** Undefined until it has been read, null when there is no such product. */
  detail: ProductDetail | null | undefined;
  /** Null until it has been read. */
  history: ProductHistory | null;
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
    if (!loaded) return undefined;
    const { records } = loaded;
    if (records === null || records === 'failed') return records;
    if (!trustByVariant) return undefined;
    try {
      return buildProductDetail(records, trustByVariant, loaded.isOwner, locale);
    } catch {
      return 'failed';
    }
  }, [loaded, trustByVariant, locale]);
  const found = detail === 'failed' ? undefined : detail;
  const past = useProductHistory(found ?? null, attempt);
  return {
    detail: past.hasFailed ? undefined : found,
    history: past.history,
    hasFailed: past.hasFailed || (detail === 'failed' && loaded?.attempt === attempt),
    retry: () => setAttempt((last) => last + 1),
  };
}
