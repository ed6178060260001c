import { useState } from 'react';
import { formatMoneyAmount } from '../../domain/format/money';
import { formatCount, formatNumber, formatSignedCount } from '../../domain/format/numbers';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Disclosure } from '../../ui/Disclosure';
import { EmptyState } from '../../ui/EmptyState';
import { IconButton } from '../../ui/IconButton';
import { ShoppingBagIcon, TrashIcon } from '../../ui/icons';
import { LinkRow, ListRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { type TodaySaleActions, TodaySaleCard } from './TodaySaleCard';
import { returnUnitForms, saleUnitForms, translateTodayText } from './today-texts';
import type { TodayOwnerFigures, TodaySaleRow, TodayViewModel } from './today-view-model-types';

const firstSalesShown = 5;
const soldItemHeight = 61;

interface SaleListProps extends TodaySaleActions {
  sales: readonly TodaySaleRow[];
}

export function TodaySales({ sales, onStartSale, ...actions }: SaleListProps & { onStartSale: () => void }) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  const [areAllShown, setAllShown] = useState(false);
  const shown = areAllShown ? sales : sales.slice(0, firstSalesShown);
  if (sales.length === 0) {
    return (
      <Band>
        <EmptyState
          icon={<ShoppingBagIcon className="size-7" />}
          title={t('today.sales.empty')}
          action={<Button onClick={onStartSale}>{t('today.sales.startSale')}</Button>}
        >
          {t('today.sales.emptyDetail')}
        </EmptyState>
      </Band>
    );
  }
  return (
    <Band divided title={t('today.sales.heading')} note={formatCount(sales.length, locale, saleUnitForms)}>
      {shown.map((sale) => (
        <TodaySaleCard key={sale.id} sale={sale} {...actions} />
      ))}
      {shown.length < sales.length && (
        <div className="px-4 py-2">
          <Button look="text" className="w-full" onClick={() => setAllShown(true)}>
            {t('today.sales.showAll', { count: formatNumber(sales.length - shown.length, locale) })}
          </Button>
        </div>
      )}
    </Band>
  );
}

export function TodayReturns({ sales, ...actions }: SaleListProps) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  if (sales.length === 0) return null;
  return (
    <Band
      divided
      title={t('today.returns.heading')}
      note={formatCount(sales.length, locale, returnUnitForms)}
    >
      {sales.map((sale) => (
        <TodaySaleCard key={sale.id} sale={sale} {...actions} />
      ))}
    </Band>
  );
}

export function TodayVoidedSales({ sales, ...actions }: SaleListProps) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  if (sales.length === 0) return null;
  return (
    <Disclosure
      headingLevel={2}
      title={t('today.voided.heading', { count: formatNumber(sales.length, locale) })}
    >
      <div className="divide-y divide-line">
        {sales.map((sale) => (
          <TodaySaleCard key={sale.id} sale={sale} {...actions} />
        ))}
      </div>
    </Disclosure>
  );
}

/** A payment that was a mistake is taken back on the customer's page. */
export function TodaySettlements({ settlementRows, settlementsCollectedToday }: TodayOwnerFigures) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  if (settlementsCollectedToday === 0) return null;
  return (
    <Band
      divided
      title={t('today.settlements.heading')}
      note={<Money tone="in">{formatMoneyAmount(settlementsCollectedToday, locale)}</Money>}
    >
      {settlementRows.map((row) => (
        <LinkRow key={row.paymentId} to={`/customers/${row.customerId}`}>
          <RowLine end={<Money>{row.amountLabel}</Money>}>{row.customerName}</RowLine>
          <RowLine quiet end={row.timeLabel}>
            {row.isPendingSync && (
              <Badge tone="info" className="mr-2">
                {t('today.sale.badge.pendingSync')}
              </Badge>
            )}
            {row.methodLabel}
          </RowLine>
        </LinkRow>
      ))}
    </Band>
  );
}

interface TodayExpensesProps extends TodayOwnerFigures {
  /** Missing for those who may not. */
  onDelete: ((expenseId: string) => void) | undefined;
}

export function TodayExpenses({ expenseRows, expensesTotal, onDelete }: TodayExpensesProps) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  if (expenseRows.length === 0) return null;
  return (
    <Band
      divided
      title={t('today.expenses.heading')}
      note={<Money tone="out">{formatMoneyAmount(expensesTotal, locale)}</Money>}
    >
      {expenseRows.map((expense) => (
        <ListRow key={expense.id}>
          <div className="flex items-center">
            <div className="min-w-0 flex-1">
              <RowLine end={<Money>{expense.amountLabel}</Money>}>{expense.categoryLabel}</RowLine>
              <RowLine quiet>{[expense.timeLabel, expense.note].filter(Boolean).join(' · ')}</RowLine>
            </div>
            {onDelete && (
              <IconButton
                label={t('today.expenses.delete', { category: expense.categoryLabel })}
                className="-mr-4 -ml-1.5 text-ink-muted"
                onClick={() => onDelete(expense.id)}
              >
                <TrashIcon className="size-5" />
              </IconButton>
            )}
          </div>
        </ListRow>
      ))}
    </Band>
  );
}

export function TodaySoldItems({ day }: { day: TodayViewModel }) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  const count = formatSignedCount(day.totalSoldQuantityToday, locale, pieceUnitForms);
  return (
    <Disclosure defaultOpen headingLevel={2} title={t('today.soldItems.heading', { count })}>
      {day.allSoldVariantsToday.length === 0 ? (
        <p className="px-4 pb-4 text-ink-muted">{t('today.sales.empty')}</p>
      ) : (
        <VirtualRows
          items={day.allSoldVariantsToday.map((row, index) => ({ row, place: index + 1 }))}
          keyOf={({ row }) => row.variantId}
          estimateHeight={() => soldItemHeight}
          resetKey=""
        >
          {({ row, place }) => (
            <ListRow className={place > 1 ? 'border-t border-line' : undefined}>
              <RowLine end={<Money>{row.totalLabel}</Money>}>
                <span className="font-normal text-ink-muted">{formatNumber(place, locale)}.</span>{' '}
                {row.productLabel}
              </RowLine>
              <RowLine quiet end={row.quantityLabel}>
                {row.variantLabel}
              </RowLine>
            </ListRow>
          )}
        </VirtualRows>
      )}
    </Disclosure>
  );
}
