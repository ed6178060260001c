import { subtractSafeIntegers } from '../../../domain/format/integers';
import { formatMoneyAmount, keepDigitGroupsTogether } from '../../../domain/format/money';
import { formatCount } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';
import { Badge } from '../../../ui/Badge';
import { Band } from '../../../ui/Band';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money, type MoneyProps } from '../../../ui/Money';
import { ShareBar } from '../../../ui/ShareBar';
import { useText } from '../../../ui/use-text';
import type { StoreComparisonRow } from '../loading/store-comparison-rows';
import { StoreColorDot } from '../scope/StoreColorDot';
import { storePointUnitForms } from '../texts/count-forms';
import { type ReportsTextKey, translateReportsText } from '../texts/reports-texts';
import { leastShare } from './SellersSection';

export interface StoreComparisonSectionProps {
  rows: readonly StoreComparisonRow[];
  /** Null until it is there. */
  debtByStore: ReadonlyMap<string, number> | null;
}

export function StoreComparisonSection({ rows, debtByStore }: StoreComparisonSectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  if (rows.length === 0) return null;
  const best = Math.max(...rows.map(({ grossSalesTotal }) => grossSalesTotal));
  const isTied = rows.filter(({ grossSalesTotal }) => grossSalesTotal === best).length > 1;
  return (
    <Band
      divided
      title={t('mobileReports.storeComparison.kicker')}
      note={formatCount(rows.length, locale, storePointUnitForms)}
    >
      {rows.map((row) => {
        const isBest = row.grossSalesTotal === best;
        const share = best > 0 ? Math.max(row.grossSalesTotal / best, leastShare) : 0;
        return (
          <article key={row.storeId} aria-label={row.storeName} className="px-4 py-3">
            <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
              <StoreColorDot color={row.color} />
              <h3 className="min-w-0 flex-[1_1_6rem] truncate font-semibold">{row.storeName}</h3>
              {rows.length > 1 && (
                <Badge small tone={isBest ? 'success' : 'neutral'} className="ml-auto">
                  {isBest
                    ? t(`mobileReports.storeComparison.${isTied ? 'tied' : 'leader'}`)
                    : t('mobileReports.storeComparison.gap', { amount: gapLabel(best, row, locale) })}
                </Badge>
              )}
            </div>
            <div className="mt-1 text-small text-ink-muted">
              {t('mobileReports.storeComparison.grossSales')}
            </div>
            <Money size="title">{row.grossSalesLabel}</Money>
            <ShareBar className="mt-1" parts={[{ color: isBest ? 'action' : 'quiet', share }]} />
            <StoreFigures row={row} debt={debtByStore && (debtByStore.get(row.storeId) ?? 0)} />
          </article>
        );
      })}
    </Band>
  );
}

function gapLabel(best: number, { grossSalesTotal }: StoreComparisonRow, locale: UiLocale): string {
  const gap = subtractSafeIntegers(best, grossSalesTotal, 'Sales gap to leader');
  return keepDigitGroupsTogether(formatMoneyAmount(gap, locale));
}

function StoreFigures({ row, debt }: { row: StoreComparisonRow; debt: number | null }) {
  const { locale } = useLocale();
  return (
    <dl className="mt-3 grid grid-cols-[repeat(auto-fit,minmax(min(100%,9rem),1fr))] gap-x-3 gap-y-2">
      <ComparisonFigure label="mobileReports.storeComparison.collected" tone="in">
        {row.collectedLabel}
      </ComparisonFigure>
      <ComparisonFigure
        label="mobileReports.storeComparison.profitAfterExpenses"
        tone={row.profitAfterExpensesTotal < 0 ? 'out' : 'plain'}
      >
        {row.profitAfterExpensesLabel}
      </ComparisonFigure>
      <ComparisonFigure label="mobileReports.storeComparison.cashAfterExpenses">
        {row.cashAfterExpensesLabel}
      </ComparisonFigure>
      <ComparisonFigure label="mobileReports.storeComparison.currentDebt" tone="debt">
        {debt === null ? '—' : formatMoneyAmount(debt, locale)}
      </ComparisonFigure>
      <ComparisonFigure label="mobileReports.storeComparison.checks">
        {row.finalizedSalesLabel}
      </ComparisonFigure>
      <ComparisonFigure label="mobileReports.storeComparison.pieces">
        {row.totalSoldQuantityLabel}
      </ComparisonFigure>
    </dl>
  );
}

interface ComparisonFigureProps {
  label: ReportsTextKey;
  tone?: MoneyProps['tone'];
  children: string;
}

function ComparisonFigure({ label, tone, children }: ComparisonFigureProps) {
  const t = useText(translateReportsText);
  return (
    <div>
      <dt className="text-micro text-ink-muted">{t(label)}</dt>
      <dd>{children === '—' ? children : <Money tone={tone}>{children}</Money>}</dd>
    </div>
  );
}
