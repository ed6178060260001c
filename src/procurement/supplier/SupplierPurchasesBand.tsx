import { ClipboardList } from 'lucide-react';
import { useId, useState } from 'react';
import { formatDayKey } from '../../domain/format/dates';
import { formatCount, formatNumber, formatRecordCount } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import type { PurchaseMode, SupplierCurrency } from '../../domain/records/procurement';
import type { UiLocale } from '../../domain/text/translate';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { EmptyState } from '../../ui/EmptyState';
import { LinkRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { TabPanel, TabStrip } from '../../ui/TabStrip';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { isArchivedPurchase } from '../rules/statuses';
import { ProcurementStatusBadge } from '../ui/ProcurementStatusBadge';
import { purchasePositionUnitForms } from '../ui/unit-forms';
import type { SupplierPurchaseRowView } from './supplier-account';
import { translateSupplierText } from './supplier-texts';

type ModeFilter = 'all' | PurchaseMode;

const modeFilters: readonly ModeFilter[] = ['all', 'operational', 'historical'];

interface SupplierPurchasesBandProps {
  purchases: readonly SupplierPurchaseRowView[];
  currency: SupplierCurrency;
}

export function SupplierPurchasesBand({ purchases, currency }: SupplierPurchasesBandProps) {
  const { locale } = useLocale();
  const t = useText(translateSupplierText);
  const tabsId = useId();
  const [filter, setFilter] = useState<ModeFilter>('all');
  const shown = purchases.filter(({ mode }) => filter === 'all' || mode === filter);
  return (
    <Band
      title={t('mobileSupplier.purchases.title')}
      note={<span role="status">{formatRecordCount(shown.length, locale)}</span>}
    >
      <TabStrip
        id={tabsId}
        label={t('mobileSupplier.purchases.modeLabel')}
        tabs={modeFilters.map((value) => ({ value, label: t(`mobileSupplier.purchases.mode.${value}`) }))}
        value={filter}
        onChange={setFilter}
      />
      <TabPanel id={tabsId} value={filter} className="border-t border-line">
        {shown.length === 0 ? (
          <EmptyState
            icon={<ClipboardList className="size-7" />}
            title={t('mobileSupplier.purchases.empty.title')}
          >
            {t('mobileSupplier.purchases.empty.detail')}
          </EmptyState>
        ) : (
          <VirtualRows items={shown} keyOf={({ id }) => id} estimateHeight={() => 79} resetKey={filter}>
            {(purchase) => <PurchaseRow purchase={purchase} currency={currency} />}
          </VirtualRows>
        )}
      </TabPanel>
    </Band>
  );
}

interface PurchaseRowProps {
  purchase: SupplierPurchaseRowView;
  currency: SupplierCurrency;
}

function PurchaseRow({ purchase, currency }: PurchaseRowProps) {
  const { locale } = useLocale();
  const t = useText(translateSupplierText);
  const { totalOrderedLocal, estimatedArrivalDayKey, archiveReason, mode, note } = purchase;
  const expected =
    estimatedArrivalDayKey &&
    t('mobileSupplier.purchases.expected', { date: formatDayKey(estimatedArrivalDayKey, locale) });
  return (
    <LinkRow to={`/purchases/${purchase.id}`} className="border-b border-line">
      <RowLine
        end={
          totalOrderedLocal > 0 && (
            <Money>{formatScaledAmountWithCurrency(totalOrderedLocal, currency, locale)}</Money>
          )
        }
      >
        <span className="flex flex-wrap items-center gap-x-2 gap-y-1">
          {formatDayKey(purchase.orderedDayKey, locale)}
          <ProcurementStatusBadge compact status={purchase.status} />
          {isArchivedPurchase(purchase) && (
            <Badge small tone="warning">
              {t('mobileSupplier.purchases.archive')}
            </Badge>
          )}
          {mode === 'historical' && <Badge small>{t('mobileSupplier.purchases.history')}</Badge>}
        </span>
      </RowLine>
      <span className="block text-small text-ink-muted">
        {[supplierPurchaseProgressText(purchase, locale), expected].filter(Boolean).join(' · ')}
      </span>
      {note && <span className="block truncate text-small text-ink-muted">{note}</span>}
      {archiveReason && (
        <span className="block truncate text-small text-warning">
          {t('mobileSupplier.purchases.archiveReason', { reason: archiveReason })}
        </span>
      )}
    </LinkRow>
  );
}

export function supplierPurchaseProgressText(
  {
    lineCount,
    receivedLineCount,
    status,
  }: Pick<SupplierPurchaseRowView, 'lineCount' | 'receivedLineCount' | 'status'>,
  locale: UiLocale,
): string {
  if (lineCount === 0) return translateSupplierText(locale, 'mobileSupplier.purchases.noLines');
  if (status === 'closed') {
    const count = formatCount(lineCount, locale, purchasePositionUnitForms);
    return translateSupplierText(locale, 'mobileSupplier.purchases.closed', { count });
  }
  return translateSupplierText(locale, 'mobileSupplier.purchases.progress', {
    received: formatNumber(receivedLineCount, locale),
    total: formatNumber(lineCount, locale),
  });
}
