// Sales day by day; one day at a time can be read exactly.
import { type CSSProperties, type ReactNode, useState } from 'react';
import type { DailySalesRow } from '../../../accounting/report/report-rows';
import { receiptCountForms } from '../../../accounting/report/report-unit-forms';
import type { DayKey } from '../../../domain/format/days';
import { formatMoneyAmount } from '../../../domain/format/money';
import { formatCount, formatNumber } from '../../../domain/format/numbers';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { translateReportsText } from '../texts/reports-texts';
import { type SalesTrend, summarizeTrend, type TrendUnitScale, trendUnitScale } from './trend';

/**
 * Up to this many days, amounts are printed above the bars; beyond it the columns also move closer
 * together.
 */
const trendValueLabelMaxDays = 10;
/**
 * Up to this many days, each column gets its weekday; beyond it only three dates are shown.
 */
const trendWeekdayLabelMaxDays = 7;
/**
 * Pixels. The bars are sized in percent, so their container needs a fixed height to measure them
 * against.
 */
const trendChartHeight = 104;

interface DailySalesTrendProps {
  rows: readonly DailySalesRow[];
  grossSalesTotal: number;
  todayDayKey: DayKey;
}

/**
 * Holds the one selected day for the chart and the panel below it. Pressing a bar selects its day,
 * pressing the same bar again clears it, and the panel then goes back from that day's figures to
 * those of the whole period.
 */
export function DailySalesTrend({ rows, grossSalesTotal, todayDayKey }: DailySalesTrendProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const [selectedDayKey, setSelectedDayKey] = useState<string | null>(null);
  // A single day makes no trend. This return has to stay below the hooks, which must run in the
  // same order on every render.
  if (rows.length < 2) return null;
  const trend = summarizeTrend(rows, grossSalesTotal, todayDayKey);
  const { bestDay } = trend;
  // Looked up afresh in the current rows: if the period changes and the selected day is not in it,
  // nothing is found and the period's figures show instead of a stale day.
  const selectedDay = rows.find(({ dayKey }) => dayKey === selectedDayKey);
  return (
    <Band
      padded
      title={t('mobileReports.trend.title')}
      note={
        bestDay
          ? t('mobileReports.trend.bestDay', { day: `${bestDay.weekdayLabel} ${bestDay.dayLabel}` })
          : t('mobileReports.trend.noSales')
      }
    >
      <TrendChart
        rows={rows}
        trend={trend}
        scale={trendUnitScale(trend.max, locale)}
        selectedDayKey={selectedDayKey}
        onSelect={(dayKey) => setSelectedDayKey(dayKey === selectedDayKey ? null : dayKey)}
      />
      <div className="mt-3 min-h-11">
        {selectedDay ? (
          <SelectedDay day={selectedDay} onClear={() => setSelectedDayKey(null)} />
        ) : (
          <TrendFigures trend={trend} />
        )}
      </div>
    </Band>
  );
}

/**
 * One scale, built from the highest day, serves both the amounts above the bars and the average
 * line, so their numbers can be compared. The amounts carry no unit; the label of the average line
 * does.
 */
interface TrendChartProps {
  rows: readonly DailySalesRow[];
  trend: SalesTrend;
  scale: TrendUnitScale;
  selectedDayKey: string | null;
  onSelect: (dayKey: string) => void;
}

/**
 * Each bar's height is its share of the highest day: with a maximum of 200, a day of 50 stands at
 * 25%. When the maximum is 0 all heights are 0, and the minimum height alone keeps the bars
 * visible. Bars grow in one after another, 14 ms apart, with the delay held at 420 ms from the
 * 31st bar on. The second transition delay of 0 ms lets the colour change at once when a day is
 * pressed.
 */
function TrendChart({ rows, trend, scale, selectedDayKey, onSelect }: TrendChartProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const { max, bestDay } = trend;
  // The amounts, the bars and the weekday labels share these column classes; if one row used other
  // gaps, its texts would drift away from their bars. The gap narrows at 11 days and again at 32,
  // so that a long period still leaves width for the bars.
  const columns = classNames(
    'grid grid-flow-col auto-cols-[minmax(0,1fr)]',
    rows.length > 31 ? 'gap-px' : rows.length > trendValueLabelMaxDays ? 'gap-0.5' : 'gap-2',
  );
  // The texts above and below the bars are hidden from screen readers, because each button already
  // speaks its full date, amount and receipt count.
  return (
    <>
      {rows.length <= trendValueLabelMaxDays && (
        <div
          aria-hidden="true"
          className={classNames(columns, 'text-center text-[min(0.875rem,4vw)] text-ink-muted')}
        >
          {rows.map(({ dayKey, grossSalesTotal }) => (
            <span
              key={dayKey}
              className={classNames(
                'whitespace-nowrap',
                dayKey === bestDay?.dayKey && 'font-semibold text-ink',
              )}
            >
              {grossSalesTotal > 0 ? scale.format(grossSalesTotal) : '—'}
            </span>
          ))}
        </div>
      )}
      <div className={classNames(columns, 'relative mt-1')} style={{ height: trendChartHeight }}>
        {rows.map((row, index) => (
          <button
            key={row.dayKey}
            type="button"
            aria-pressed={row.dayKey === selectedDayKey}
            aria-label={t('mobileReports.trend.dayStatus', {
              day: row.fullDayLabel,
              amount: row.grossSalesLabel,
              checks: formatCount(row.salesCount, locale, receiptCountForms),
            })}
            onClick={() => onSelect(row.dayKey)}
            className="focus-inside group flex h-full items-end"
          >
            <span
              className={classNames(
                'min-h-[3px] w-full origin-bottom rounded-t-[4px] transition-[scale,background-color] duration-slow group-active:bg-ink starting:scale-y-0 motion-safe:[transition-delay:var(--bar-delay),0ms]',
                barColor(row, trend, selectedDayKey),
              )}
              style={
                {
                  height: `${max > 0 ? (100 * row.grossSalesTotal) / max : 0}%`,
                  '--bar-delay': `${Math.min(index, 30) * 14}ms`,
                } as CSSProperties
              }
            />
          </button>
        ))}
        {max > 0 && <AverageLine trend={trend} scale={scale} />}
      </div>
      <DayLabels rows={rows} columns={columns} />
    </>
  );
}

/**
 * The order of the checks matters: a selected day is marked as selected even when it is also the
 * best one, and the best day comes before the empty and ordinary ones. Without a best day the
 * second check matches nothing.
 */
function barColor(
  { dayKey, grossSalesTotal }: DailySalesRow,
  { bestDay }: SalesTrend,
  selected: string | null,
) {
  if (dayKey === selected) return 'bg-ink';
  if (dayKey === bestDay?.dayKey) return 'bg-action';
  return grossSalesTotal === 0 ? 'bg-line' : 'bg-action-soft';
}

/**
 * Must be rendered only when the maximum is above 0, as the chart does, since it divides by it. An
 * average of 50 against a maximum of 200 puts the line at 25%, and the cap at 1 keeps it inside
 * the chart. It lies over the bars, so it lets pointer events through to the buttons.
 */
function AverageLine({ trend: { average, max }, scale }: { trend: SalesTrend; scale: TrendUnitScale }) {
  const t = useText(translateReportsText);
  return (
    <div
      aria-hidden="true"
      className="pointer-events-none absolute inset-x-0 border-t border-ink-muted border-dashed"
      style={{ bottom: `${100 * Math.min(average / max, 1)}%` }}
    >
      <span className="absolute right-0 bottom-0.5 rounded-badge bg-surface px-1 text-micro font-medium whitespace-nowrap">
        {t('mobileReports.trend.averageShort', { value: `${scale.format(average)} ${scale.unitLabel}` })}
      </span>
    </div>
  );
}

function DayLabels({ rows, columns }: { rows: readonly DailySalesRow[]; columns: string }) {
  const isWeek = rows.length <= trendWeekdayLabelMaxDays;
  // For a longer period the first, middle and last day are labelled: 30 rows give indexes 0, 15
  // and 29. This branch starts at 8 rows, so the three are different rows and their keys do not
  // clash.
  const shown = isWeek ? rows : [rows[0], rows[Math.floor(rows.length / 2)], rows.at(-1)];
  return (
    <div
      aria-hidden="true"
      className={classNames(
        isWeek ? `${columns} text-center` : 'flex justify-between',
        'mt-1 text-[min(0.875rem,4vw)] text-ink-muted',
      )}
    >
      {shown.map((row) => row && <span key={row.dayKey}>{isWeek ? row.weekdayLabel : row.dayLabel}</span>)}
    </div>
  );
}

/**
 * Shown while no day is selected. The empty days are set against the number of days the trend
 * counted, which comes from the summary and not from the number of bars.
 */
function TrendFigures({ trend }: { trend: SalesTrend }) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const { average, emptyDayCount, countedDayCount } = trend;
  return (
    <dl className={figurePairStyle}>
      <TrendFigure label={t('mobileReports.trend.averagePerDay')}>
        <Money>{formatMoneyAmount(average, locale)}</Money>
      </TrendFigure>
      <TrendFigure label={t('mobileReports.trend.emptyDays')}>
        {t('mobileReports.trend.emptyDaysValue', {
          empty: formatNumber(emptyDayCount, locale),
          total: formatNumber(countedDayCount, locale),
        })}
      </TrendFigure>
    </dl>
  );
}

/**
 * Takes the place of the period's figures. The two amounts appear only when the day's sales are
 * above zero; otherwise the date and the line under it stand alone. That line depends on the
 * receipt count, not on the amount, so a day with receipts totalling zero still shows how many
 * there were.
 */
function SelectedDay({ day, onClear }: { day: DailySalesRow; onClear: () => void }) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  return (
    <div aria-live="polite">
      <div className="flex flex-wrap items-center justify-between gap-x-3">
        <div>
          <div className="font-semibold">{day.fullDayLabel}</div>
          <div className="text-small text-ink-muted">
            {day.salesCount > 0
              ? formatCount(day.salesCount, locale, receiptCountForms)
              : t('mobileReports.trend.noSales')}
          </div>
        </div>
        <Button look="text" className="ml-auto" onClick={onClear}>
          {t('mobileReports.trend.clearDay')}
        </Button>
      </div>
      {day.grossSalesTotal > 0 && (
        <dl className={classNames(figurePairStyle, 'mt-2')}>
          <TrendFigure label={t('mobileReports.tiles.sales')}>
            <Money>{day.grossSalesLabel}</Money>
          </TrendFigure>
          <TrendFigure label={t('mobileReports.trend.collected')}>
            <Money>{day.collectedLabel}</Money>
          </TrendFigure>
        </dl>
      )}
    </div>
  );
}

/**
 * Pushes the last figure to the right edge, also when the pair wraps onto two lines. It is
 * declared below the components that use it, which works because they read it only when they
 * render.
 */
const figurePairStyle =
  'flex flex-wrap justify-between gap-x-3 [&>:last-child]:ml-auto [&>:last-child]:text-right';

/**
 * Renders a term with its value, so the caller has to supply the surrounding dl.
 */
function TrendFigure({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div>
      <dt className="text-small text-ink-muted">{label}</dt>
      <dd className="font-semibold">{children}</dd>
    </div>
  );
}
