// One product of the variant picker: tapped as a whole, or by its colours or sizes where it has some.
import { memo, useId, useMemo } from 'react';
import { colorSwatchFor } from '../../catalog/color-swatch';
import { colorOptionLabel } from '../../catalog/variant-picker-labels';
import type { ColorOption, VariantPickerRow } from '../../catalog/variant-picker-rows';
import { sortByLocalizedLabel } from '../../domain/format/collation';
import { formatNumber } from '../../domain/format/numbers';
import type { SaleType } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { StockSyncTrustBadge } from '../../inventory/StockSyncTrustBadge';
import { ColorDot } from '../../ui/ColorDot';
import { WarningIcon } from '../../ui/icons';
import { ButtonRow } from '../../ui/ListRow';
import type { VariantSelection } from '../lines/use-line-adding';
import { StockChip, StockCountPair } from '../screen/StockChip';
import { translateSalesText } from '../texts/sales-texts';

export interface VariantPickerRowCardProps {
  row: VariantPickerRow;
  /**
   * Decides which of the two price labels the card shows.
   */
  saleType: SaleType;
  canViewCosts: boolean;
  /**
   * Changes the words about a missing pack, not whether the goods can be tapped.
   */
  canManageProducts: boolean;
  locale: UiLocale;
  /**
   * Should keep its identity between renders of the parent: a new function each time would make
   * memo draw the card again.
   */
  onAddVariant: (selection: VariantSelection) => void;
}

/** Drawn again only when one of its own inputs changes, not at every letter of the search. */
export const VariantPickerRowCard = memo(function VariantPickerRowCard({
  row,
  canManageProducts,
  locale,
  onAddVariant,
  ...prices
}: VariantPickerRowCardProps) {
  // Links the buttons to the trust badge, which is drawn outside them.
  const trustBadgeId = useId();
  // Without a trust value the attribute is left out, so a button doesn't point at a description
  // that has nothing to say.
  const describedBy = row.stockSyncTrust === null ? undefined : trustBadgeId;
  // Sorted by the label as shown, which depends on the language, so a change of locale sorts
  // again. The id is passed along as a key that doesn't change with the language.
  const options = useMemo(
    () =>
      sortByLocalizedLabel({
        items: row.colorOptions,
        labelOf: (option) => colorOptionLabel(locale, option),
        stableKeyOf: ({ id }) => id,
        locale,
      }),
    [row, locale],
  );
  // The rest object "prices" holds saleType and canViewCosts. The facts are built once and placed
  // either inside the single button or above the option buttons.
  const facts = <ProductFacts {...prices} row={row} locale={locale} />;
  const trustBadge = (
    <StockSyncTrustBadge id={trustBadgeId} trust={row.stockSyncTrust} className="px-4 pb-2" />
  );

  // No options to choose from: the whole card becomes one button, and the row's own variant is
  // added without a colour note.
  if (options.length === 0) {
    return (
      <article className="border-b-8 border-page bg-surface">
        <ButtonRow
          aria-label={productActionText(row, canManageProducts, locale)}
          aria-describedby={describedBy}
          onClick={() => onAddVariant({ variantId: row.variantId, colorNote: null })}
          className="pt-3! pb-3!"
        >
          {facts}
          {row.piecesPerPack === null && (
            <MissingPack>
              {translateSalesText(
                locale,
                canManageProducts
                  ? 'sales.variantPicker.missingPack.ownerOnSelect'
                  : 'sales.variantPicker.missingPack.sellerStatus',
              )}
            </MissingPack>
          )}
        </ButtonRow>
        {trustBadge}
      </article>
    );
  }
  // With options the card's head is plain text, and the option buttons do the adding. They share
  // one describedBy, so the badge is drawn once for the product but is read out with each option.
  return (
    <article className="border-b-8 border-page bg-surface">
      <div className="px-4 pt-3 pb-2">{facts}</div>
      {trustBadge}
      {options.map((option) => (
        <ColorOptionButton
          key={option.id}
          option={option}
          productLabel={row.productLabel}
          hasColor={row.colorsLabel !== null}
          canManageProducts={canManageProducts}
          locale={locale}
          describedBy={describedBy}
          onAddVariant={onAddVariant}
        />
      ))}
    </article>
  );
});

/**
 * The product's name, stock, details and price, used by both forms of the card. The cost is
 * written just for users who may see it.
 */
function ProductFacts({
  row,
  saleType,
  canViewCosts,
  locale,
}: Pick<VariantPickerRowCardProps, 'row' | 'saleType' | 'canViewCosts' | 'locale'>) {
  // Missing and empty parts are dropped before joining, so no stray dots appear: "Trousers", null
  // and "46–54" give "Trousers · 46–54". If nothing is left, the line isn't drawn.
  const details = [row.categoryLabel, row.colorsLabel, row.sizeRangeText].filter(Boolean).join(' · ');
  // Whatever isn't retail is shown at the wholesale price.
  const price = saleType === 'retail' ? row.retailPriceLabel : row.wholesalePriceLabel;
  return (
    <>
      <span className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
        <span className="text-heading wrap-anywhere">{row.productLabel}</span>
        <span className="ml-auto flex gap-2">
          <StockChip tone="store" count={row.storeOnHand} locale={locale} />
          <StockChip tone="warehouse" count={row.warehouseOnHand} locale={locale} />
        </span>
      </span>
      {details !== '' && <span className="block text-small text-ink-muted wrap-anywhere">{details}</span>}
      <span className="block font-medium">
        {translateSalesText(locale, 'sales.variantPicker.price', { value: price })}
      </span>
      {canViewCosts && (
        <span className="block text-small text-ink-muted">
          {translateSalesText(locale, 'sales.variantPicker.cost', { value: row.defaultUnitCostLabel })}
        </span>
      )}
    </>
  );
}

interface ColorOptionButtonProps {
  option: ColorOption;
  productLabel: string;
  /** Some goods are told apart by their sizes alone. */
  hasColor: boolean;
  canManageProducts: boolean;
  locale: UiLocale;
  /**
   * The id of the product's badge, or undefined when there is nothing to describe.
   */
  describedBy: string | undefined;
  onAddVariant: (selection: VariantSelection) => void;
}

/**
 * One colour or size as a button. An own price is shown where the option has one; otherwise the
 * product's price above stands for it.
 */
function ColorOptionButton({
  option,
  productLabel,
  hasColor,
  canManageProducts,
  locale,
  describedBy,
  onAddVariant,
}: ColorOptionButtonProps) {
  const label = colorOptionLabel(locale, option);
  // The option itself is passed on as the selection. An unavailable one is disabled, whereas a
  // missing pack still lets the tap through. The swatch is looked up by the colour note first,
  // because the label changes with the language, and falls back to the label when there is no
  // note.
  return (
    <ButtonRow
      disabled={!option.isAvailable}
      aria-label={colorActionText(option, { productLabel, label, canManageProducts, locale })}
      aria-describedby={describedBy}
      onClick={() => onAddVariant(option)}
      // Without its chevron the counts would leave their column.
      className="border-t border-line disabled:pr-[calc(1.125rem+20px)]!"
    >
      <span className="flex flex-wrap items-center gap-x-3">
        {hasColor && <ColorDot swatch color={colorSwatchFor(option.colorNote ?? label)} />}
        <span className="min-w-0 grow basis-24">
          <span className="block font-medium wrap-anywhere">{label}</span>
          {option.ownPriceLabel && (
            <span className="block text-small">
              {translateSalesText(locale, 'sales.variantPicker.price', { value: option.ownPriceLabel })}
            </span>
          )}
          {option.piecesPerPack === null && (
            <MissingPack>
              {translateSalesText(
                locale,
                canManageProducts
                  ? 'sales.variantPicker.missingPack.ownerAction'
                  : 'sales.variantPicker.missingPack.sellerStatus',
              )}
            </MissingPack>
          )}
        </span>
        <StockCountPair {...option} locale={locale} />
      </span>
    </ButtonRow>
  );
}

/**
 * The icon comes with text, so the warning doesn't depend on colour alone.
 */
function MissingPack({ children }: { children: string }) {
  return (
    <span className="flex items-center gap-1 text-small text-warning">
      <WarningIcon className="size-4" />
      {children}
    </span>
  );
}

/**
 * What the spoken labels need to know. Product rows and colour options both have these fields, so
 * the helpers below serve the two alike.
 */
type StockOnHand = Pick<ColorOption, 'storeOnHand' | 'warehouseOnHand' | 'piecesPerPack'>;

/**
 * The spoken label of a card without options. It replaces the button's content for a screen
 * reader, so the product and both counts have to be in it.
 */
function productActionText(row: VariantPickerRow, canManageProducts: boolean, locale: UiLocale): string {
  return translateSalesText(locale, `sales.variantPicker.productAction.${packCase(row, canManageProducts)}`, {
    product: row.productLabel,
    ...stockCounts(row, locale),
  });
}

function colorActionText(
  option: ColorOption,
  {
    productLabel,
    label,
    canManageProducts,
    locale,
  }: { productLabel: string; label: string; canManageProducts: boolean; locale: UiLocale },
): string {
  // Stock goes before pack: an option that is unavailable and also lacks a pack is announced as
  // unavailable, because it can't be tapped anyway.
  const action = option.isAvailable ? packCase(option, canManageProducts) : 'unavailableStock';
  return translateSalesText(locale, `sales.variantPicker.colorAction.${action}`, {
    product: productLabel,
    variant: label,
    ...stockCounts(option, locale),
  });
}

/**
 * Yields the last part of a text key, so its results must match the texts under both productAction
 * and colorAction. With 12 pieces per pack it gives "available"; with null it gives
 * "missingPackOwner" or "missingPackSeller", depending on the right to manage products.
 */
function packCase({ piecesPerPack }: StockOnHand, canManageProducts: boolean) {
  // Looks at the pack alone, not at the stock: a product without options gets "available" even
  // when both counts are zero.
  if (piecesPerPack !== null) return 'available';
  return canManageProducts ? 'missingPackOwner' : 'missingPackSeller';
}

/**
 * The names of the two results are the placeholders that the texts fill in, so they can't be
 * renamed here alone. Zero is written out as a number like the rest.
 */
function stockCounts({ storeOnHand, warehouseOnHand }: StockOnHand, locale: UiLocale) {
  return {
    storeCount: formatNumber(storeOnHand, locale),
    warehouseCount: formatNumber(warehouseOnHand, locale),
  };
}
