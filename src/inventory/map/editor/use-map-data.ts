import { useCallback, useMemo } from 'react';
import { compareLocalizedLabels } from '../../../domain/format/collation';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import type { UiLocale } from '../../../domain/text/translate';
import { useLocale } from '../../../ui/LocaleProvider';
import { type MapProductOption, shortProductLabel } from '../finding/map-product-options';
import { hasWarehouseStock, listUnplacedWarehouseStock, mapPlacementStats } from '../finding/placed-stock';
import { translateMapText } from '../map-texts';
import type { MapEditorLocation, WarehouseMapEditorProps } from './map-editor-props';

type MapSources = Pick<WarehouseMapEditorProps, 'locations' | 'productOptions' | 'stockByVariantLocation'> & {
  levels: readonly WarehouseMapLevel[];
};

/** The warehouses, their levels and what lies where, in the order in which it is shown. */
export function useMapData({ locations, levels, productOptions, stockByVariantLocation }: MapSources) {
  const { locale } = useLocale();
  const warehouses = useMemo(
    () => inShownOrder(locations.filter(isActiveWarehouse), locale),
    [locations, locale],
  );
  const locationById = useMemo(() => new Map(warehouses.map((place) => [place.id, place])), [warehouses]);
  const orderedLevels = useMemo(() => inShownOrder(levels, locale), [levels, locale]);
  const placementStats = useMemo(() => mapPlacementStats(levels, locationById), [levels, locationById]);
  const isStockKnown = useMemo(
    () => hasWarehouseStock(warehouses, stockByVariantLocation),
    [warehouses, stockByVariantLocation],
  );
  const unplacedStock = useMemo(
    () =>
      isStockKnown
        ? listUnplacedWarehouseStock({
            productOptions,
            stockByVariantLocation,
            placementStats,
            warehouseLocations: warehouses,
          })
        : [],
    [isStockKnown, productOptions, stockByVariantLocation, placementStats, warehouses],
  );
  const productByVariantId = useMemo(
    () => new Map(productOptions.map((option) => [option.variantId, option])),
    [productOptions],
  );
  const shortLabelOf = useCallback(
    (variantId: string) => shortProductLabel(productLabel(productByVariantId, variantId, locale)),
    [productByVariantId, locale],
  );
  return {
    warehouses,
    locationById,
    levels: orderedLevels,
    productOptions,
    productByVariantId,
    stockByVariantLocation,
    placementStats,
    isStockKnown,
    unplacedStock,
    shortLabelOf,
    /** With its name in whatever language is shown later. */
    namedProduct: (variantId: string) => ({
      variantId,
      label: (shown: UiLocale) => productLabel(productByVariantId, variantId, shown),
    }),
  };
}

const isActiveWarehouse = ({ kind, isActive }: MapEditorLocation) =>
  kind === 'warehouse-container' && isActive !== false;

function productLabel(
  products: ReadonlyMap<string, MapProductOption>,
  variantId: string,
  locale: UiLocale,
): string {
  return products.get(variantId)?.label ?? translateMapText(locale, 'warehouseMap.product.unknown');
}

function inShownOrder<Item extends { id: string; label: string; sortOrder: number }>(
  items: readonly Item[],
  locale: UiLocale,
): Item[] {
  return items.toSorted(
    (left, right) =>
      left.sortOrder - right.sortOrder ||
      compareLocalizedLabels({
        left: left.label,
        right: right.label,
        leftStableKey: left.id,
        rightStableKey: right.id,
        locale,
      }),
  );
}
