// The day in one look, read at arm's length.
import { Eye, EyeOff } from 'lucide-react';
import { type RefObject, useState } from 'react';
import { formatDayKeyWithWeekday } from '../../domain/format/dates';
import { formatMoneyAmount, getCurrencyLabel } from '../../domain/format/money';
import { formatCount, formatNumber, formatSignedCount } from '../../domain/format/numbers';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { AmountRow } from '../../ui/AmountRow';
import { Badge } from '../../ui/Badge';
import { Hero, HeroFigure } from '../../ui/Hero';
import { IconButton } from '../../ui/IconButton';
import { InfoIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { Money, type MoneyProps } from '../../ui/Money';
import { Seam } from '../../ui/Seam';
import { useText } from '../../ui/use-text';
import { useProfitVisibility } from './profit-visibility';
import { TodayDefinitionsSheet } from './TodayDefinitionsSheet';
import { saleUnitForms, type TodayTextKey, translateTodayText } from './today-texts';
import type { TodayOwnerFigures, TodayViewModel } from './today-view-model-types';

/**
 * The ref comes from the page, because it is the page that moves the focus here after an expense
 * is deleted.
 */
export interface TodaySummaryProps {
  day: TodayViewModel;
  /** Takes the focus when what had it is gone. */
  summaryRef: RefObject<HTMLElement | null>;
}

/**
 * Without activity the sold total still stands, with a sentence in place of the counts and no rows
 * below. The owner's part needs both activity and owner figures. The negative tabIndex lets code
 * focus the block without making it a tab stop, and the heading gives it the name it is announced
 * by.
 */
export function TodaySummary({ day, summaryRef }: TodaySummaryProps) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  const [isExplaining, setExplaining] = useState(false);
  // Shown bare in the badge. The aria-label puts it into a sentence, and role="img" makes the
  // badge one labelled thing, so the label is read in place of the bare count.
  const pieces = formatSignedCount(day.totalSoldQuantityToday, locale, pieceUnitForms);
  return (
    <Hero ref={summaryRef} tabIndex={-1} data-tour="mobile-today-summary" aria-labelledby="today-title">
      <div className="mb-1 flex flex-wrap items-baseline justify-between gap-x-3">
        <h1 id="today-title" className="text-title">
          {t('today.title')}
        </h1>
        <span className="text-small text-ink-muted">{formatDayKeyWithWeekday(day.dayKey, locale)}</span>
      </div>
      <HeroFigure
        caption={
          <span className="flex items-center">
            {t('today.summary.headline')}
            <IconButton
              label={t('today.definitions.open')}
              className="-my-3 -ml-2"
              onClick={() => setExplaining(true)}
            >
              <InfoIcon />
            </IconButton>
          </span>
        }
        aside={
          day.isActive && (
            <Badge aria-label={t('today.summary.piecesSold', { count: pieces })} role="img">
              {pieces}
            </Badge>
          )
        }
        detail={day.isActive ? <Counts day={day} /> : t('today.summary.noActivity')}
      >
        <Money size="figure">{formatMoneyAmount(day.soldTotal, locale)}</Money>
      </HeroFigure>
      {day.isActive && <Figures day={day} />}
      {day.isActive && day.owner && <OwnerSum figures={day.owner} />}
      {isExplaining && (
        <TodayDefinitionsSheet isOwnerView={day.owner !== null} onClose={() => setExplaining(false)} />
      )}
    </Hero>
  );
}

/**
 * Gives plain text, not elements. The sales count is there even at zero, while returns and voids
 * appear only when there are some: no sales and one void read "0 продаж · 1 аннул.".
 */
function Counts({ day }: { day: TodayViewModel }) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  // A zero count yields false, which the filter below drops before joining, so no separator is
  // left hanging.
  const short = (key: TodayTextKey, count: number) =>
    count > 0 && t(key, { count: formatNumber(count, locale) });
  return [
    formatCount(day.finalizedSalesCount, locale, saleUnitForms),
    short('today.summary.returnShort', day.returnSalesCount),
    short('today.summary.voidedShort', day.voidedSalesCount),
  ]
    .filter(Boolean)
    .join(' · ');
}

/**
 * Payments and new debt are listed even at zero, so the two basic rows don't come and go. Refunds
 * and payouts appear only above zero. Settlements and expenses depend on the owner figures being
 * there, not on their amounts, so an owner sees them at zero too.
 */
function Figures({ day }: { day: TodayViewModel }) {
  // For a viewer without owner figures this is null, so those rows are never rendered, as opposed
  // to being hidden by styling.
  const { returnCashRefundsToday, creditPayoutsToday, owner } = day;
  return (
    <>
      <TodaySummaryRow label="today.summary.salePayment" amount={day.salePaymentsCollectedToday} />
      <TodaySummaryRow label="today.summary.newDebt" amount={day.outstandingCreatedToday} tone="debt" />
      {returnCashRefundsToday > 0 && (
        <TodaySummaryRow label="today.summary.returnRefund" amount={returnCashRefundsToday} tone="out" />
      )}
      {creditPayoutsToday > 0 && (
        <TodaySummaryRow label="today.summary.creditPayout" amount={creditPayoutsToday} tone="out" />
      )}
      {owner && (
        <>
          <TodaySummaryRow
            label="today.summary.debtSettlement"
            amount={owner.settlementsCollectedToday}
            tone="in"
          />
          <TodaySummaryRow label="today.summary.expenses" amount={owner.expensesTotal} tone="out" />
        </>
      )}
    </>
  );
}

/**
 * The label is a text key, so a mistyped one fails to compile. The tone is borrowed from Money, so
 * the two can't drift apart.
 */
interface TodaySummaryRowProps {
  label: TodayTextKey;
  amount: number;
  tone?: MoneyProps['tone'];
}

/**
 * Translates and formats by itself, so callers pass the raw amount and can't differ in how they
 * write it.
 */
function TodaySummaryRow({ label, amount, tone }: TodaySummaryRowProps) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  return (
    <AmountRow label={t(label)}>
      <Money tone={tone}>{formatMoneyAmount(amount, locale)}</Money>
    </AmountRow>
  );
}

/**
 * Money after expenses is open to view, while profit waits to be asked for. Until then a mask with
 * the currency stands in its place, such as "••• ••• ••• сум", and the amount isn't in the
 * document at all. The cost of goods comes and goes with the profit, since beside the other totals
 * it would say much about the covered figure.
 */
function OwnerSum({ figures }: { figures: TodayOwnerFigures }) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  // The choice is kept on the device, so it outlives the page and is there at the next visit.
  const profit = useProfitVisibility();
  // The icon shows what a tap will do, not the present state: a crossed-out eye while the profit
  // is visible. The button's label switches along with it.
  const EyeIcon = profit.isVisible ? EyeOff : Eye;
  return (
    <>
      <Seam />
      <AmountRow strong label={t('today.summary.afterExpenses')}>
        <Money size="heading">{formatMoneyAmount(figures.moneyAfterExpenses, locale)}</Money>
      </AmountRow>
      <AmountRow label={t('today.summary.profit')}>
        <span className="flex items-center">
          <Money>
            {profit.isVisible
              ? formatMoneyAmount(figures.profitAfterExpenses, locale)
              : t('today.summary.profitHidden', { currency: getCurrencyLabel(locale) })}
          </Money>
          <IconButton
            label={t(profit.isVisible ? 'today.summary.profit.hide' : 'today.summary.profit.show')}
            className="-my-3 -mr-3"
            onClick={profit.toggle}
          >
            <EyeIcon className="size-5" />
          </IconButton>
        </span>
      </AmountRow>
      {profit.isVisible && (
        <p className="text-small text-ink-muted">
          {t('today.summary.costIncluded', { amount: formatMoneyAmount(figures.costOfGoods, locale) })}
        </p>
      )}
    </>
  );
}
