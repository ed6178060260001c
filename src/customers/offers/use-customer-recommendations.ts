import { useEffect, useMemo, useState } from 'react';
import { whileSameRows } from '../../catalog/rows/while-same-rows';
import { whenIdle } from '../../platform/idle';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useCurrentStore } from '../../session/use-current-store';
import { useLiveQuery } from '../../ui/use-live-query';
import { type CustomerRecommendations, recommendProducts } from './customer-recommendations';
import { loadRecommendationRecords } from './load-recommendation-records';
import { buildRecommendationBasis, type RecommendationBasis } from './recommendation-basis';

export interface CustomerRecommendationsState extends CustomerRecommendations {
  isLoading: boolean;
}

export interface RecommendationOptions {
  customerId: string | null;
  /** What lies in the cart is offered no more, and things like it are. */
  saleProductIds?: readonly string[];
  forSale?: boolean;
  enabled?: boolean;
  limit?: number;
}

const nothing: CustomerRecommendations = {
  status: 'noPurchases',
  items: [],
  untaggedInStockCount: 0,
  profile: null,
};
const recommendationIdleTimeoutMs = 1_000;
/** After a sale much changes at once, just when the next customer is served. */
const restMs = 1_000;

/** Much that is read again has only found its way to the server, and changes no offer. */
const buildBasis = whileSameRows(buildRecommendationBasis);

/** Offers are worked out from the whole catalogue, so each time they wait for a moment in which nobody taps. */
export function useCustomerRecommendations({
  customerId,
  saleProductIds = [],
  forSale = false,
  enabled = true,
  limit,
}: RecommendationOptions): CustomerRecommendationsState {
  const { isOwner } = useCurrentCapabilities();
  const currentStore = useCurrentStore();
  const saleProductsKey = [...new Set(saleProductIds)].sort().join('|');
  const isActive = enabled && (customerId !== null || saleProductsKey !== '');
  const isStarted = useStartWhenIdle(isActive);
  const records = useLiveQuery(
    async () =>
      isStarted && currentStore !== undefined
        ? loadRecommendationRecords({ customerId, forSale, isOwner, currentStore })
        : null,
    [isStarted, customerId, forSale, isOwner, currentStore],
    null,
    restMs,
  );
  const [basis, setBasis] = useState<RecommendationBasis | null>(null);
  useEffect(() => {
    if (records === null) return setBasis(null);
    let isNewest = true;
    const show = (update: RecommendationBasis | (() => never)) => isNewest && setBasis(update);
    const cancel = whenIdle(() => {
      buildBasis(records).then(show, (error: unknown) =>
        // Thrown while drawing, like a read that fails.
        show(() => {
          throw error;
        }),
      );
    }, recommendationIdleTimeoutMs);
    return () => {
      isNewest = false;
      cancel();
    };
  }, [records]);

  const isReady = isActive && basis !== null && basis.customerId === customerId;
  const recommendations = useMemo(() => {
    if (!isReady) return nothing;
    const products = saleProductsKey === '' ? [] : saleProductsKey.split('|');
    return recommendProducts(basis, { saleProductIds: products, now: Date.now(), limit });
  }, [isReady, basis, saleProductsKey, limit]);
  return { ...recommendations, isLoading: isActive && !isReady };
}

function useStartWhenIdle(isActive: boolean): boolean {
  const [isStarted, setStarted] = useState(false);
  useEffect(() => {
    if (!isActive) return;
    const cancel = whenIdle(() => setStarted(true), recommendationIdleTimeoutMs);
    return () => {
      cancel();
      setStarted(false);
    };
  }, [isActive]);
  return isStarted;
}
