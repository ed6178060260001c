import { useDeferredValue, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useLocale } from '../../../ui/LocaleProvider';
import { findMapPlacements, type MapPlacementHit, matchMapProducts } from '../finding/map-search';
import { isSameCell, type MapCoordinate } from '../map-cells';
import { translateMapText } from '../map-texts';
import type { MapFocusRequest } from './map-editor-props';
import type { useMapData } from './use-map-data';

/** A found place that was picked on a phone. */
export interface MapSearchFocus extends MapCoordinate {
  levelId: string;
}

interface MapSearchParts {
  data: ReturnType<typeof useMapData>;
  focusRequest: MapFocusRequest | null;
  onOpenHit: (hit: MapPlacementHit) => void;
}

export function useMapSearch({ data, focusRequest, onOpenHit }: MapSearchParts) {
  const { locale } = useLocale();
  const [query, setTypedQuery] = useState('');
  const [focus, setFocus] = useState<MapSearchFocus | null>(null);
  const { levels, locationById, productOptions, productByVariantId } = data;
  // Letters show at once, the marks on the map follow.
  const searched = useDeferredValue(query.trim());
  const matchedVariantIds = useMemo(
    () => matchMapProducts(searched, productOptions),
    [searched, productOptions],
  );
  const placements = { levels, locationById, productByVariantId };
  const fallbackProductLabel = translateMapText(locale, 'warehouseMap.product.unknown');
  const hits = useMemo(
    () =>
      findMapPlacements({
        levels,
        locationById,
        productByVariantId,
        matchedVariantIds,
        fallbackProductLabel,
      }),
    [levels, locationById, productByVariantId, matchedVariantIds, fallbackProductLabel],
  );

  function setQuery(text: string) {
    setTypedQuery(text);
    if (text.trim() === '') setFocus(null);
  }

  const servedRequestKey = useRef<number | null>(null);
  const serveRequest = useEffectEvent(({ variantId, locationId, requestKey }: MapFocusRequest) => {
    if (servedRequestKey.current === requestKey) return;
    const [hit] = findMapPlacements({
      ...placements,
      matchedVariantIds: new Set([variantId]),
      fallbackProductLabel,
      preferredLocationId: locationId,
    });
    if (!hit) return;
    servedRequestKey.current = requestKey;
    const product = productByVariantId.get(variantId);
    setQuery(product?.label || product?.searchText || '');
    onOpenHit(hit);
  });
  // Served once, when it first has a place: what is typed afterwards stays.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the place may come with later levels or products
  useEffect(() => {
    if (focusRequest) serveRequest(focusRequest);
  }, [focusRequest, levels, locationById, productByVariantId]);

  return {
    query,
    setQuery,
    isSearching: query.trim() !== '',
    matchedVariantIds,
    hits,
    focus,
    setFocus,
    focusedHit:
      (focus && hits.find((hit) => hit.levelId === focus.levelId && isSameCell(focus, hit))) ?? null,
  };
}
