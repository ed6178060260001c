import { type StockPlace, variantStockText } from '../../catalog/variant-picker-labels';
import type { ColorOption } from '../../catalog/variant-picker-rows';
import { formatNumber } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { Badge } from '../../ui/Badge';
import { PackageIcon, StoreIcon } from '../../ui/icons';

const icons = { store: StoreIcon, warehouse: PackageIcon };
const badgeTones = { store: 'warning', warehouse: 'success' } as const;

export interface StockChipProps {
  tone: StockPlace;
  count: number;
  locale: UiLocale;
}

/** The pieces in the shop (yellow) or in the warehouse (green). */
export function StockChip({ tone, count, locale }: StockChipProps) {
  const Icon = icons[tone];
  const text = variantStockText(locale, tone, count);
  return (
    <Badge
      role="img"
      aria-label={text}
      title={text}
      tone={badgeTones[tone]}
      icon={<Icon className="size-4" />}
    >
      {formatNumber(count, locale)}
    </Badge>
  );
}

/** The same two counts under each other, for the end of a row. */
export function StockCountPair({
  storeOnHand,
  warehouseOnHand,
  locale,
}: Pick<ColorOption, 'storeOnHand' | 'warehouseOnHand'> & { locale: UiLocale }) {
  return (
    <span className="ml-auto grid shrink-0 grid-cols-[auto_minmax(2.25rem,auto)] items-center gap-x-1.5 text-right text-small">
      <StockCount tone="store" count={storeOnHand} locale={locale} />
      <StockCount tone="warehouse" count={warehouseOnHand} locale={locale} />
    </span>
  );
}

function StockCount({ tone, count, locale }: StockChipProps) {
  const Icon = icons[tone];
  return (
    <>
      <Icon className={tone === 'store' ? 'size-4 text-warning' : 'size-4 text-success'} />
      <span
        title={variantStockText(locale, tone, count)}
        className={count > 0 ? 'font-medium text-ink' : 'text-ink-faint'}
      >
        {formatNumber(count, locale)}
      </span>
    </>
  );
}
