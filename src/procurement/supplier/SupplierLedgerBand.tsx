// Every entry of the account, oldest first, with what was owed after it.
import { ReceiptText } from 'lucide-react';
import { useMemo, useState } from 'react';
import { formatDayKey } from '../../domain/format/dates';
import { formatRecordCount } from '../../domain/format/numbers';
import { formatSignedScaledAmount } from '../../domain/format/scaled-decimals';
import type { SupplierCurrency } from '../../domain/records/procurement';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { LinkRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money, MoneyText } from '../../ui/Money';
import { SelectChip } from '../../ui/SelectChip';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { supplierPaymentReversalMinVersion } from '../../update/client-capabilities';
import { useClientCapability } from '../../update/use-client-capability';
import type { SupplierLedgerEntryKind } from '../ledger/supplier-ledger';
import type { SupplierLedgerRowView } from './supplier-account';
import { type SupplierTextKey, translateSupplierText } from './supplier-texts';

type LedgerFilter = 'all' | SupplierLedgerEntryKind;

const filterKeys: Readonly<Record<LedgerFilter, SupplierTextKey>> = {
  all: 'mobileSupplier.ledger.filter.all',
  order: 'mobileSupplier.ledger.filter.order',
  'over-receipt': 'mobileSupplier.ledger.filter.overReceipt',
  shortage: 'mobileSupplier.ledger.filter.shortage',
  correction: 'mobileSupplier.ledger.filter.correction',
  payment: 'mobileSupplier.ledger.filter.payment',
};

const kindKeys: Readonly<Record<SupplierLedgerEntryKind, SupplierTextKey>> = {
  order: 'mobileSupplier.ledger.kind.order',
  'over-receipt': 'mobileSupplier.ledger.kind.overReceipt',
  shortage: 'mobileSupplier.ledger.kind.shortage',
  correction: 'mobileSupplier.ledger.kind.correction',
  payment: 'mobileSupplier.ledger.kind.payment',
};

interface SupplierLedgerBandProps {
  rows: readonly SupplierLedgerRowView[];
  currency: SupplierCurrency;
  onReverse: (payment: SupplierLedgerRowView) => void;
}

export function SupplierLedgerBand({ rows, currency, onReverse }: SupplierLedgerBandProps) {
  const { locale } = useLocale();
  const t = useText(translateSupplierText);
  const isReversalReady = useClientCapability(supplierPaymentReversalMinVersion) === 'ready';
  const [filter, setFilter] = useState<LedgerFilter>('all');
  const shownRows = useMemo(
    () => (filter === 'all' ? rows : rows.filter(({ kind }) => kind === filter)),
    [rows, filter],
  );
  return (
    <Band aria-label={t('mobileSupplier.ledger.title')}>
      <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-2 border-b border-line px-4 py-2">
        <div className="min-w-0 flex-[1_1_9rem]">
          <h2 className="text-heading">{t('mobileSupplier.ledger.title')}</h2>
          <p role="status" className="text-small text-balance text-ink-muted">
            {t('mobileSupplier.ledger.selectedCount', {
              count: formatRecordCount(shownRows.length, locale),
            })}
          </p>
        </div>
        <SelectChip
          label={t('mobileSupplier.ledger.filterLabel')}
          options={Object.entries(filterKeys).map(([value, key]) => ({
            value: value as LedgerFilter,
            label: t(key),
          }))}
          value={filter}
          onChange={setFilter}
          className="ml-auto"
        />
      </div>
      {shownRows.length === 0 ? (
        <EmptyState icon={<ReceiptText className="size-7" />} title={t('mobileSupplier.ledger.empty.title')}>
          {t('mobileSupplier.ledger.empty.detail')}
        </EmptyState>
      ) : (
        <VirtualRows
          items={shownRows}
          keyOf={({ id }) => id}
          estimateHeight={(row) => (isReversalReady && row.canReversePayment ? 90 : 59)}
          resetKey={filter}
        >
          {(row) => (
            <LedgerRow
              row={row}
              currency={currency}
              onReverse={isReversalReady && row.canReversePayment ? () => onReverse(row) : undefined}
            />
          )}
        </VirtualRows>
      )}
    </Band>
  );
}

interface LedgerRowProps {
  row: SupplierLedgerRowView;
  currency: SupplierCurrency;
  onReverse: (() => void) | undefined;
}

function LedgerRow({ row, currency, onReverse }: LedgerRowProps) {
  const t = useText(translateSupplierText);
  const lines = <LedgerRowLines row={row} currency={currency} />;
  if (row.purchaseId !== null) {
    return (
      <LinkRow to={`/purchases/${row.purchaseId}`} className="border-b border-line">
        {lines}
      </LinkRow>
    );
  }
  // Leads nowhere, but its amounts keep the column of the rows that do.
  return (
    <div className="border-b border-line py-2 pr-[calc(20px+1.125rem)] pl-4">
      {lines}
      {onReverse && (
        <Button look="text" onClick={onReverse} className="-mt-1.5 -mb-2 text-small!">
          {t('mobileSupplier.action.reverse')}
        </Button>
      )}
    </div>
  );
}

function LedgerRowLines({ row, currency }: Pick<LedgerRowProps, 'row' | 'currency'>) {
  const { locale } = useLocale();
  const t = useText(translateSupplierText);
  const amountText = (amount: number) => formatSignedScaledAmount(amount, currency, locale);
  const isReversal = row.supplierPaymentKind === 'reversal';
  return (
    <>
      <RowLine end={<Money tone={row.amountLocal > 0 ? 'owed' : 'in'}>{amountText(row.amountLocal)}</Money>}>
        {t(isReversal ? 'mobileSupplier.ledger.kind.reversal' : kindKeys[row.kind])}
      </RowLine>
      <RowLine
        quiet
        end={
          <MoneyText>
            {t('mobileSupplier.ledger.balance', { amount: amountText(row.runningBalanceLocal) })}
          </MoneyText>
        }
      >
        {formatDayKey(row.dayKey, locale)}
      </RowLine>
    </>
  );
}
