import { useEffect, useMemo, useState } from 'react';
import { whileSameRows } from '../../domain/while-same-rows';
import { whenIdle } from '../../platform/idle';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useCurrentStore } from '../../session/use-current-store';
import { useBuiltWhenIdle } from '../../ui/use-built-when-idle';
import { useLiveQuery } from '../../ui/use-live-query';
import { type CustomerRecommendations, recommendProducts } from './customer-recommendations';
import { loadRecommendationRecords } from './load-recommendation-records';
import { buildRecommendationBasis } from './recommendation-basis';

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
  const basis = useBuiltWhenIdle(records, buildBasis, recommendationIdleTimeoutMs);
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
