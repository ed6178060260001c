// One receipt of goods in full. Only read; what can be done about it is the caller's.
import type { ReactNode } from 'react';
import { formatDayKey } from '../../domain/format/dates';
import type { PurchaseLine } from '../../domain/records/procurement';
import { isNotVoided } from '../../store/record-lists';
import { AmountRow } from '../../ui/AmountRow';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Fact, Facts } from '../../ui/Columns';
import { useLocale } from '../../ui/LocaleProvider';
import { MoneyText } from '../../ui/Money';
import { useText } from '../../ui/use-text';
import {
  type ReceiptDetailItem,
  type ReceiptDetailsInput,
  receiptDetails,
  translateProcurementReceiptText,
} from './receipt-details';

export interface ProcurementReceiptSheetProps extends ReceiptDetailsInput {
  line: PurchaseLine;
  supplierName: string;
  /** Where the goods came from: a cargo, or none. */
  sourceLabel: string;
  /** Buttons or links at the lower end. */
  action?: ReactNode;
  onClose: () => void;
}

export function ProcurementReceiptSheet({
  line,
  supplierName,
  sourceLabel,
  action,
  onClose,
  ...input
}: ProcurementReceiptSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateProcurementReceiptText);
  const { receipt } = input;
  const details = receiptDetails(input, locale);
  const isVoided = !isNotVoided(receipt);
  return (
    <BottomSheet
      title={t('mobileProcurementReceipt.title', { product: line.modelName })}
      description={`${supplierName} · ${formatDayKey(receipt.receivedDayKey, locale)}`}
      descriptionMode="visible"
      footer={action}
      onClose={onClose}
    >
      <Band padded>
        <div className="mb-3 flex flex-wrap gap-2">
          <Badge tone={isVoided ? 'danger' : 'success'}>
            {t(
              isVoided
                ? 'mobileProcurementReceipt.status.voided'
                : 'mobileProcurementReceipt.status.received',
            )}
          </Badge>
          <Badge>{sourceLabel}</Badge>
        </div>
        <Facts className="mb-2 grid-cols-[repeat(auto-fit,minmax(9rem,1fr))]!">
          {details.figures.map(({ label, value }) => (
            <Fact key={label} label={label}>
              {value}
            </Fact>
          ))}
        </Facts>
        <DetailRows items={details.totals} />
      </Band>
      <Band
        title={t('mobileProcurementReceipt.section.cost.title')}
        caption={t('mobileProcurementReceipt.section.cost.description')}
        padded
      >
        <DetailRows items={details.cost} />
      </Band>
      <Band title={t('mobileProcurementReceipt.section.placement.title')} padded>
        <DetailRows items={details.placement} />
        {details.remarks.length > 0 && (
          <dl className="grid gap-y-2 pt-2">
            {details.remarks.map(({ label, value }) => (
              <div key={label}>
                <dt className="text-micro text-ink-muted">{label}</dt>
                <dd className="wrap-anywhere">{value}</dd>
              </div>
            ))}
          </dl>
        )}
      </Band>
    </BottomSheet>
  );
}

function DetailRows({ items }: { items: readonly ReceiptDetailItem[] }) {
  return items.map(({ label, value }) => (
    <AmountRow key={label} label={label}>
      <MoneyText>{value}</MoneyText>
    </AmountRow>
  ));
}
