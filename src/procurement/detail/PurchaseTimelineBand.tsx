import { Banknote, ClipboardList, FilePen, type LucideIcon, PackageCheck, PackageX } from 'lucide-react';
import { formatDayKey } from '../../domain/format/dates';
import { formatMoneyAmount } from '../../domain/format/money';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import type { SupplierCurrency } from '../../domain/records/procurement';
import type { UiLocale } from '../../domain/text/translate';
import { Band } from '../../ui/Band';
import { Fold } from '../../ui/Fold';
import { useLocale } from '../../ui/LocaleProvider';
import { MoneyText } from '../../ui/Money';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { rowUnitForms } from '../ui/unit-forms';
import type { PurchaseDetailView } from './model/purchase-detail';
import { type PurchaseDetailTextKey, translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchaseTimelineRow } from './model/purchase-timeline';
import { correctionTexts, piecesText } from './model/wording';

const looks: Readonly<Record<PurchaseTimelineRow['event'], { Icon: LucideIcon; tone: string }>> = {
  'purchase-created': { Icon: ClipboardList, tone: 'text-ink-muted' },
  'line-ordered': { Icon: ClipboardList, tone: 'text-ink-muted' },
  receipt: { Icon: PackageCheck, tone: 'text-success' },
  shortage: { Icon: PackageX, tone: 'text-danger' },
  correction: { Icon: FilePen, tone: 'text-warning' },
  payment: { Icon: Banknote, tone: 'text-ink' },
};

export function PurchaseTimelineBand({ view }: { view: PurchaseDetailView }) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const { timelineRows, supplierCurrency } = view;
  const count = formatNumber(timelineRows.length, locale);
  return (
    <Band>
      <Fold
        title={<span className="text-heading">{t('mobilePurchaseDetail.timeline.title', { count })}</span>}
        summary={t('mobilePurchaseDetail.timeline.detail')}
      >
        <VirtualRows
          items={timelineRows}
          keyOf={({ id }) => id}
          estimateHeight={() => 59}
          resetKey={view.bundle.purchase.id}
        >
          {(row) => <TimelineRow row={row} currency={supplierCurrency} />}
        </VirtualRows>
      </Fold>
    </Band>
  );
}

interface TimelineRowProps {
  row: PurchaseTimelineRow;
  currency: SupplierCurrency;
}

function TimelineRow({ row, currency }: TimelineRowProps) {
  const { locale } = useLocale();
  const { Icon, tone } = looks[row.event];
  const { title, detail } = timelineTexts(row, currency, locale);
  return (
    <div className="flex gap-3 border-t border-line px-4 py-2">
      <Icon className={classNames('size-5', tone)} />
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-baseline justify-between gap-x-3">
          <span className="font-medium wrap-anywhere">{title}</span>
          <span className="ml-auto text-small text-ink-muted">{formatDayKey(row.dayKey, locale)}</span>
        </div>
        <p className="text-small text-ink-muted">
          <MoneyText>{detail}</MoneyText>
        </p>
      </div>
    </div>
  );
}

function timelineTexts(
  row: PurchaseTimelineRow,
  currency: SupplierCurrency,
  locale: UiLocale,
): { title: string; detail: string } {
  const t = (key: PurchaseDetailTextKey, parameters = {}) =>
    translatePurchaseDetailText(locale, key, parameters);
  switch (row.event) {
    case 'purchase-created':
      return {
        title: t('mobilePurchaseDetail.timeline.purchaseCreated'),
        detail: formatCount(row.lineCount, locale, rowUnitForms),
      };
    case 'line-ordered':
      return {
        title: row.modelName,
        detail: t('mobilePurchaseDetail.timeline.ordered', {
          quantity: piecesText(row.quantityPieces, locale),
        }),
      };
    case 'receipt':
      return {
        title: t(`mobilePurchaseDetail.timeline.${row.isVoided ? 'receiptVoided' : 'receipt'}`),
        detail: t('mobilePurchaseDetail.timeline.receiptDetail', {
          quantity: piecesText(row.quantityPieces, locale),
          cost: formatMoneyAmount(row.finalUnitCostUzs, locale),
        }),
      };
    case 'shortage':
      return {
        title: t(`mobilePurchaseDetail.timeline.${row.isVoided ? 'shortageVoided' : 'shortage'}`),
        detail: piecesText(row.quantityPieces, locale),
      };
    case 'correction':
      return {
        title: t('mobilePurchaseDetail.timeline.correction'),
        detail: correctionTexts(row, currency, locale).join(' • '),
      };
    case 'payment':
      return {
        title: t(
          `mobilePurchaseDetail.timeline.${row.paymentKind === 'reversal' ? 'paymentReversal' : 'payment'}`,
        ),
        detail: formatScaledAmountWithCurrency(row.amountLocal, currency, locale),
      };
  }
}
