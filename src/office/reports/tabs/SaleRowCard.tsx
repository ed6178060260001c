// One sale of the period; opened, its goods and what can be done with it.
import { Ban, Printer } from 'lucide-react';
import { useId, useState } from 'react';
import { translateSaleRecordText } from '../../../accounting/ledger/sale-record-texts';
import type { SalesHistoryRow } from '../../../accounting/report/sales-history-rows';
import { SaleReceiptLines } from '../../../daybook/today/SaleReceiptLines';
import { translateTodayText } from '../../../daybook/today/today-texts';
import { keepDigitGroupsTogether } from '../../../domain/format/money';
import { Alert } from '../../../ui/Alert';
import { Badge, type BadgeProps } from '../../../ui/Badge';
import { Button } from '../../../ui/Button';
import { ButtonRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { openPrintWindow, printRefusal } from '../../../ui/print-window';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { buildSaleReceiptHtml } from './sale-receipt-html';

export interface SaleRowCardProps {
  sale: SalesHistoryRow;
  isOpen: boolean;
  onToggle: () => void;
  onRequestVoid: (saleId: string) => void;
}

export function SaleRowCard({ sale, isOpen, onToggle, onRequestVoid }: SaleRowCardProps) {
  const t = useText(translateSaleRecordText);
  const detailsId = useId();
  const isVoided = sale.status === 'voided';
  const finalizer = useKnownFinalizer(sale);
  const payment = keepDigitGroupsTogether(sale.initialPaymentLabel);
  return (
    <article className="border-t border-line">
      <ButtonRow
        chevron="down"
        aria-expanded={isOpen}
        aria-controls={isOpen ? detailsId : undefined}
        onClick={onToggle}
      >
        <RowLine
          end={
            <Money
              tone={sale.isReturn ? 'out' : 'plain'}
              className={isVoided ? 'text-ink-muted! line-through' : ''}
            >
              {sale.totalLabel}
            </Money>
          }
        >
          <span className={classNames('block', !isOpen && 'truncate')}>{sale.customerName}</span>
        </RowLine>
        <span className="my-0.5 flex min-h-5.5 flex-wrap items-center gap-x-2 gap-y-1">
          {sale.isReturn && (
            <Badge small tone="warning">
              {t('sales.history.row.returnBadge')}
            </Badge>
          )}
          {sale.isRetail && <Badge small>{t('sales.type.retail')}</Badge>}
          <span className="text-small text-ink-muted">
            {sale.dayLabel} · {sale.timeLabel}
          </span>
          <Badge small tone={saleDebtChipTone(sale)} className="ml-auto">
            {keepDigitGroupsTogether(sale.debtLabel)}
          </Badge>
        </span>
        <RowLine quiet>{[finalizer, payment].filter(Boolean).join(' · ')}</RowLine>
        {sale.voidReasonLabel && (
          <RowLine quiet className="text-danger!">
            {t('sales.history.row.voidReason', { reason: sale.voidReasonLabel })}
          </RowLine>
        )}
        <PaymentNote note={sale.paymentNoteLabel?.trim()} />
      </ButtonRow>
      {isOpen && (
        <div id={detailsId} className="animate-item-in px-4 pb-3">
          <SaleReceiptLines {...sale} />
          <dl className="mt-1 text-small">
            {finalizer && <Fact label={t('sales.history.row.finalizedBy')}>{finalizer}</Fact>}
            <Fact label={sale.initialPaymentContextLabel}>{payment}</Fact>
          </dl>
          <SaleActions sale={sale} onRequestVoid={onRequestVoid} />
        </div>
      )}
    </article>
  );
}

/** What the customer still owes speaks loudest. */
export function saleDebtChipTone(
  sale: Pick<SalesHistoryRow, 'status' | 'isReturn' | 'hasOutstandingDebt'>,
): BadgeProps['tone'] {
  if (sale.status === 'voided') return 'neutral';
  if (sale.isReturn) return 'warning';
  return sale.hasOutstandingDebt ? 'debt' : 'success';
}

function useKnownFinalizer({ finalizerLabel }: SalesHistoryRow): string | null {
  const t = useText(translateSaleRecordText);
  return finalizerLabel === t('sales.history.finalizer.unknown') ? null : finalizerLabel;
}

/** Older builds wrote a note of their own. */
function PaymentNote({ note }: { note: string | undefined }) {
  const t = useText(translateSaleRecordText);
  if (!note || note === translateTodayText('ru', 'today.sale.legacyDefaultPaymentNote')) return null;
  return <RowLine quiet>{t('sales.history.row.paymentNote', { note })}</RowLine>;
}

function Fact({ label, children }: { label: string; children: string }) {
  return (
    <div className="flex flex-wrap justify-between gap-x-3">
      <dt className="text-ink-muted">{label}</dt>
      <dd className="ml-auto text-right">{children}</dd>
    </div>
  );
}

function SaleActions({ sale, onRequestVoid }: Pick<SaleRowCardProps, 'sale' | 'onRequestVoid'>) {
  const { locale } = useLocale();
  const t = useText(translateSaleRecordText);
  const alertId = useId();
  const [failureCount, setFailureCount] = useState(0);

  function print() {
    let isOpen = false;
    try {
      isOpen = openPrintWindow(buildSaleReceiptHtml(locale, sale), { closeAfterPrint: true });
    } catch {
      // Said like a window that was refused.
    }
    setFailureCount(isOpen ? 0 : failureCount + 1);
  }

  return (
    <div className="mt-3 flex flex-wrap gap-2 *:flex-[1_1_9rem]">
      <Button
        look="ghost"
        compact
        icon={<Printer className="size-5" />}
        aria-describedby={failureCount > 0 ? alertId : undefined}
        onClick={print}
      >
        {t('sales.history.action.print')}
      </Button>
      {sale.status === 'finalized' && (
        <Button
          look="secondary"
          compact
          isDanger
          icon={<Ban className="size-5" />}
          onClick={() => onRequestVoid(sale.id)}
        >
          {t('sales.history.action.void')}
        </Button>
      )}
      {failureCount > 0 && (
        // Every failure is announced, also one like the last.
        <Alert key={failureCount} id={alertId} className="basis-full!">
          {t(`sales.print.error.${printRefusal()}`)}
        </Alert>
      )}
    </div>
  );
}
