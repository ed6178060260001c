/*
 * Draws the band of figures that hold at this moment: debt, stock shortages and the value of the
 * goods. All three come from one stock snapshot, so they wait and appear together, each row
 * showing its pending state while the snapshot is null. The debt follows the chosen scope while
 * the goods do not, which the captions have to make plain.
 */
import { formatMoneyAmount } from '../../../domain/format/money';
import { formatCount, formatNumber } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';
import { Band } from '../../../ui/Band';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useText } from '../../../ui/use-text';
import type { StockSnapshot } from '../loading/load-stock-snapshot';
import { positionUnitForms } from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';
import { ReportMetricRow } from './ReportMetricRow';

export interface CurrentSnapshotProps {
  /** Null until it is there. */
  stock: StockSnapshot | null;
  /** Whose debts these are; null for the whole business. The goods are always those of the whole business. */
  scopeLabel: string | null;
  onOpenStock: () => void;
}

/** What holds now, whatever the period. */
export function CurrentSnapshot({ stock, scopeLabel, onOpenStock }: CurrentSnapshotProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  // Until the snapshot is there, the loading text replaces whatever caption was passed in.
  // Afterwards the goods rows get the "all stores" label in front, but only when a scope label is
  // set: beside debts of one store, unmarked goods figures would read as that store's too.
  const captionOf = (caption: string, ofGoods: boolean) => {
    if (stock === null) return t('mobileReports.snapshot.loading');
    return ofGoods && scopeLabel ? `${t('mobileReports.storeScope.mode.all.label')} · ${caption}` : caption;
  };
  return (
    <Band
      divided
      title={t('mobileReports.metrics.currentTitle')}
      note={t('mobileReports.metrics.currentIndependent')}
    >
      <ReportMetricRow
        label={t('mobileReports.snapshot.customerDebt')}
        caption={captionOf(scopeLabel ?? t('mobileReports.snapshot.currentDebtCaption'), false)}
        value={
          stock && <Money tone="debt">{formatMoneyAmount(stock.currentTotalOutstandingDebt, locale)}</Money>
        }
      />
      <ReportMetricRow
        label={t('mobileReports.snapshot.stockAlerts')}
        caption={captionOf(stock ? shortageCaption(stock, locale) : '', true)}
        value={stock && <Shortage stock={stock} />}
        onClick={onOpenStock}
      />
      <ReportMetricRow
        label={t('mobileReports.snapshot.inventoryValue')}
        caption={captionOf(t('mobileReports.snapshot.inventoryCaption'), true)}
        value={stock && <Money>{formatMoneyAmount(stock.currentInventoryValueTotal, locale)}</Money>}
      />
    </Band>
  );
}

/**
 * Low and sold-out variants are added into one count, so 3 low and 2 out read as 5 positions. The
 * caption beside it tells them apart.
 */
function Shortage({ stock: { lowStockVariants, outOfStockVariants } }: { stock: StockSnapshot }) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const count = lowStockVariants.length + outOfStockVariants.length;
  return count > 0 ? (
    <span className="text-warning">{formatCount(count, locale, positionUnitForms)}</span>
  ) : (
    <span className="text-success">{t('mobileReports.snapshot.noShortage')}</span>
  );
}

/**
 * A group with no variants yields false and is filtered out, so 3 low and 0 out give only the low
 * part, with no stray separator. When both are empty the join gives an empty string, and the
 * no-shortage text takes its place.
 */
function shortageCaption({ lowStockVariants, outOfStockVariants }: StockSnapshot, locale: UiLocale): string {
  const part = (key: 'lowStockCaption' | 'outOfStockCaption', { length }: readonly unknown[]) =>
    length > 0 &&
    translateReportsText(locale, `mobileReports.snapshot.${key}`, { count: formatNumber(length, locale) });
  const parts = [part('lowStockCaption', lowStockVariants), part('outOfStockCaption', outOfStockVariants)];
  return (
    parts.filter(Boolean).join(' · ') ||
    translateReportsText(locale, 'mobileReports.snapshot.noShortageCaption')
  );
}
