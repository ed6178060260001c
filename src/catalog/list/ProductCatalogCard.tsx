// One product of the list: what it costs, how much there is, and where it lies.
import { Fragment, type MouseEvent, memo } from 'react';
import { formatMoneyAmount } from '../../domain/format/money';
import { formatSignedCount } from '../../domain/format/numbers';
import { formatCategoryLabel, normalizeOptionalText } from '../../domain/records/names';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { StockSyncTrustBadge } from '../../inventory/StockSyncTrustBadge';
import { Badge } from '../../ui/Badge';
import { LinkRow } from '../../ui/ListRow';
import { classNames } from '../../ui/styles';
import type { CatalogRow } from '../rows/catalog-rows';
import { translateProductsText } from './product-list-texts';
import { StockColumn, type StockColumnProps } from './StockColumn';

export interface ProductCatalogCardProps extends Omit<StockColumnProps, 'row' | 'locale'> {
  row: CatalogRow;
  canViewCosts: boolean;
  /** The list's own address, so that the product leads back to the same goods. */
  detailSearch: string;
  returnState: unknown;
  onOpen: (event: MouseEvent) => void;
  locale: UiLocale;
}

export const ProductCatalogCard = memo(function ProductCatalogCard({
  row,
  canViewCosts,
  detailSearch,
  returnState,
  onOpen,
  locale,
  ...stock
}: ProductCatalogCardProps) {
  const category = formatCategoryLabel(row.category);
  const notes = normalizeOptionalText(row.notes);
  return (
    <LinkRow
      to={{ pathname: `/products/${row.id}`, search: detailSearch }}
      state={returnState}
      onClick={onOpen}
      className="border-b border-line"
    >
      <span className="flex items-baseline justify-between gap-x-3">
        <span className="min-w-0">
          <span className="mr-2 text-heading wrap-anywhere">{row.modelName}</span>
          {row.isArchived && (
            <Badge small className="mr-2">
              {translateProductsText(locale, 'mobileProducts.card.archive')}
            </Badge>
          )}
          {category && (
            <span className="inline-block max-w-full text-small text-ink-muted wrap-anywhere">
              {category}
            </span>
          )}
        </span>
        <span
          aria-hidden="true"
          className={classNames('shrink-0 font-semibold', stockTotalTone(row.totalOnHand))}
        >
          {formatSignedCount(row.totalOnHand, locale, pieceUnitForms)}
        </span>
      </span>
      <span className="flex flex-wrap items-start gap-x-3">
        <span className="block min-w-0 flex-[1_1_8rem]">
          <Prices row={row} locale={locale} />
          <Facts row={row} canViewCosts={canViewCosts} locale={locale} />
          {notes && <span className="mt-1 line-clamp-2 text-micro text-ink-muted">{notes}</span>}
        </span>
        <StockColumn row={row} locale={locale} {...stock} />
      </span>
      <StockSyncTrustBadge trust={row.stockSyncTrust} className="mt-1" />
    </LinkRow>
  );
});

function stockTotalTone(totalOnHand: number): string {
  return totalOnHand <= 0 ? 'text-danger' : 'text-success';
}

interface PartProps {
  row: CatalogRow;
  locale: UiLocale;
}

function Prices({ row: { defaultWholesalePrice, defaultRetailPrice }, locale }: PartProps) {
  return (
    <>
      {defaultWholesalePrice !== null && (
        <span className="block leading-5 font-medium">
          {translateProductsText(locale, 'mobileProducts.card.wholesale', {
            amount: formatMoneyAmount(defaultWholesalePrice, locale),
          })}
        </span>
      )}
      {defaultRetailPrice !== null && (
        <span className="block leading-5 text-ink-muted">
          {translateProductsText(locale, 'mobileProducts.card.retail', {
            amount: formatMoneyAmount(defaultRetailPrice, locale),
          })}
        </span>
      )}
    </>
  );
}

function Facts({ row, canViewCosts, locale }: PartProps & { canViewCosts: boolean }) {
  const { colorsLabel, sizeRangeText, soldQuantity, defaultUnitCost } = row;
  const facts = [
    colorsLabel && { text: colorsLabel, look: '' },
    sizeRangeText && {
      text: translateProductsText(locale, 'mobileProducts.card.size', { size: sizeRangeText }),
      look: '',
    },
    soldQuantity > 0 && {
      text: translateProductsText(locale, 'mobileProducts.card.sold', {
        count: formatSignedCount(soldQuantity, locale, pieceUnitForms),
      }),
      look: 'text-success',
    },
    canViewCosts &&
      defaultUnitCost !== null && {
        text: translateProductsText(locale, 'mobileProducts.card.cost', {
          amount: formatMoneyAmount(defaultUnitCost, locale),
        }),
        look: '',
      },
  ].filter((fact) => typeof fact === 'object' && fact !== null);
  if (facts.length === 0) return null;
  return (
    <span className="mt-1 block text-micro text-ink-muted wrap-anywhere">
      {facts.map(({ text, look }, index) => (
        // A line only breaks between facts, after the dot.
        <Fragment key={text}>
          <span className="inline-block">
            <span className={look}>{text}</span>
            {index < facts.length - 1 && ' ·'}
          </span>{' '}
        </Fragment>
      ))}
    </span>
  );
}
