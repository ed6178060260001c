// The goods of a finished sale and what they come to.

import { translateSaleRecordText } from '../../accounting/ledger/sale-record-texts';
import type { SalesHistoryRow } from '../../accounting/report/sales-history-rows';
import { keepDigitGroupsTogether } from '../../domain/format/money';
import { AmountRow } from '../../ui/AmountRow';
import { ItemLabel } from '../../ui/FactText';
import { Money } from '../../ui/Money';
import { useText } from '../../ui/use-text';

export type SaleReceiptLinesProps = Pick<
  SalesHistoryRow,
  'lines' | 'subtotalLabel' | 'discountLabel' | 'totalLabel'
>;

export function SaleReceiptLines({ lines, subtotalLabel, discountLabel, totalLabel }: SaleReceiptLinesProps) {
  const t = useText(translateSaleRecordText);
  return (
    <div className="divide-y divide-line border-y border-line">
      {lines.map((line) => (
        <div key={line.id} className="flex flex-wrap items-baseline justify-between gap-x-3 py-2">
          <div className="min-w-0 flex-[1_1_8rem]">
            <div className="font-medium wrap-anywhere">
              <ItemLabel>{line.itemLabel}</ItemLabel>
            </div>
            <div className="text-small text-ink-muted">
              {keepDigitGroupsTogether(`${line.quantityLabel} × ${line.finalUnitPriceLabel}`)}
            </div>
          </div>
          <Money className="ml-auto">{line.lineTotalLabel}</Money>
        </div>
      ))}
      {subtotalLabel && discountLabel && (
        <>
          <AmountRow label={t('sales.print.total.subtotal')}>
            <Money>{subtotalLabel}</Money>
          </AmountRow>
          <AmountRow label={t('sales.print.total.discount')}>
            <Money tone="out">{`−${discountLabel}`}</Money>
          </AmountRow>
        </>
      )}
      <AmountRow strong label={t('sales.print.total.total')}>
        <Money size="heading">{totalLabel}</Money>
      </AmountRow>
    </div>
  );
}
