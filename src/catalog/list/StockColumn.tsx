// Where the pieces of a product lie: a line for each store and one for all warehouses, the fullest first.
import { formatNumber, formatSignedCount } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { classNames } from '../../ui/styles';
import type { CatalogRow } from '../rows/catalog-rows';
import { type CatalogStockGroup, type CountedStockGroup, withGroupQuantities } from './catalog-stock-groups';
import { translateProductsText } from './product-list-texts';

export interface StockColumnProps {
  row: CatalogRow;
  /** Null while the list is not narrowed to places. */
  selectedLocationOnHand: number | null;
  locationSelectionLabel: string | null;
  stockGroups: readonly CatalogStockGroup[];
  currentStoreGroupId: string | null;
  locale: UiLocale;
}

export function StockColumn({
  row,
  selectedLocationOnHand,
  locationSelectionLabel,
  stockGroups,
  currentStoreGroupId,
  locale,
}: StockColumnProps) {
  const pieces = (count: number) => formatSignedCount(count, locale, pieceUnitForms);
  const groups = withGroupQuantities({
    onHandByLocationId: row.onHandByLocationId,
    groups: stockGroups,
  }).sort((left, right) => right.quantity - left.quantity);
  const spoken = [
    translateProductsText(locale, 'mobileProducts.card.stock.totalAria', { count: pieces(row.totalOnHand) }),
    selectedLocationOnHand !== null &&
      translateProductsText(locale, 'mobileProducts.card.stock.filteredAria', {
        location:
          locationSelectionLabel ?? translateProductsText(locale, 'mobileProducts.location.selectedFallback'),
        count: pieces(selectedLocationOnHand),
      }),
    ...groups.map(({ label, quantity }) => `${label} ${pieces(quantity)}`),
  ];
  return (
    <>
      <span className="sr-only">
        {[...spoken, translateProductsText(locale, healthKey(row.totalOnHand))].filter(Boolean).join('; ')}
      </span>
      <span aria-hidden="true" className="ml-auto block w-[132px] min-w-[8rem] shrink-0">
        <span className="block text-right text-micro text-ink-muted">
          {translateProductsText(locale, 'mobileProducts.card.totalStock')}
        </span>
        {selectedLocationOnHand !== null && (
          <StockLine
            label={translateProductsText(locale, 'mobileProducts.card.filteredStock')}
            quantity={pieces(selectedLocationOnHand)}
            className="font-medium text-action-ink"
          />
        )}
        {groups.map((group) => (
          <StockLine
            key={group.id}
            dot={dotColor(group)}
            label={group.label}
            quantity={formatNumber(group.quantity, locale)}
            className={groupLook(group, currentStoreGroupId)}
          />
        ))}
        {groups.length === 0 && (
          <>
            <StockLine
              label={translateProductsText(locale, 'mobileProducts.card.stores')}
              quantity={formatNumber(row.storeOnHand, locale)}
            />
            <StockLine
              label={translateProductsText(locale, 'mobileProducts.card.warehouses')}
              quantity={formatNumber(row.warehouseOnHand, locale)}
            />
          </>
        )}
      </span>
    </>
  );
}

function StockLine({
  dot,
  label,
  quantity,
  className,
}: {
  dot?: string;
  label: string;
  quantity: string;
  className?: string;
}) {
  return (
    <span className={classNames('flex items-center gap-1.5 text-small', className)}>
      {dot && <span className="size-2 shrink-0 rounded-full" style={{ backgroundColor: dot }} />}
      <span title={label} className="min-w-0 flex-1 truncate">
        {label}
      </span>
      <span className="font-semibold">{quantity}</span>
    </span>
  );
}

function healthKey(totalOnHand: number) {
  if (totalOnHand <= 0) return 'mobileProducts.card.health.out';
  return totalOnHand <= 5 ? 'mobileProducts.card.health.low' : 'mobileProducts.card.health.available';
}

function dotColor({ quantity, kind, color }: CountedStockGroup): string {
  if (quantity <= 0) return 'var(--color-line)';
  return kind === 'warehouses' ? 'var(--color-ink-muted)' : (color ?? 'var(--color-action)');
}

function groupLook({ id, quantity }: CountedStockGroup, currentStoreGroupId: string | null): string {
  if (quantity <= 0) return 'text-ink-faint [&>:last-child]:font-normal';
  return id === currentStoreGroupId ? 'font-semibold text-action-ink' : '';
}
