// For tests: a small rack of goods as the picker offers them.
import type { ColorOption, VariantPickerRow } from '../catalog/variant-picker-rows';

type Named<Shape> = Partial<Shape> & { label: string };

/** A colour is a variant with stock of its own unless told otherwise. */
export function sampleVoiceRow({
  label,
  colors = [],
  ...row
}: Omit<Named<VariantPickerRow>, 'colorOptions'> & { colors?: Named<ColorOption>[] }): VariantPickerRow {
  const variantId = row.variantId ?? label;
  const shared = { storeOnHand: 36, warehouseOnHand: 120, piecesPerPack: null, ...row };
  return {
    productLabel: label,
    categoryLabel: null,
    colorsLabel: null,
    sizeRangeText: null,
    wholesalePriceLabel: '100 000 сум',
    retailPriceLabel: '120 000 сум',
    defaultUnitCostLabel: '70 000 сум',
    stockSyncTrust: null,
    ...shared,
    variantId,
    colorOptions: colors.map((color) => ({
      id: `${variantId}:${color.label}`,
      usesNoColorFallback: false,
      variantId: color.isTrackedStock === false ? variantId : `${variantId}:${color.label}`,
      colorNote: color.label.split(' / ')[0] ?? null,
      storeOnHand: shared.storeOnHand,
      warehouseOnHand: shared.warehouseOnHand,
      piecesPerPack: shared.piecesPerPack,
      isTrackedStock: true,
      isAvailable: true,
      ...color,
    })),
  };
}

export const sampleVoiceRows: readonly VariantPickerRow[] = [
  sampleVoiceRow({
    label: '2085',
    categoryLabel: 'Футболки',
    sizeRangeText: '46-52',
    colors: [
      { label: 'Черный / 46-52', piecesPerPack: 5 },
      { label: 'Белый / 46-52', isAvailable: false, storeOnHand: 0, warehouseOnHand: 0 },
    ],
  }),
  sampleVoiceRow({
    label: '2086',
    sizeRangeText: 'S-XL',
    colors: [{ label: 'Синий', isTrackedStock: false }],
  }),
  sampleVoiceRow({ label: 'Джинсы 3012', sizeRangeText: '28-34', piecesPerPack: 6 }),
];
