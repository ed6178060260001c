import { PackageOpen } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { formatDayKey } from '../../domain/format/dates';
import { formatMoneyAmount } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { isNotVoided } from '../../store/record-lists';
import { Badge } from '../../ui/Badge';
import { EmptyState } from '../../ui/EmptyState';
import { FactText } from '../../ui/FactText';
import { ButtonRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { secondaryButtonStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { ProcurementReceiptSheet } from '../ui/ProcurementReceiptSheet';
import type { AcceptedReceiptRow } from './accepted-receipts';
import { translatePurchasesText } from './purchases-texts';
import type { Receiving } from './use-receiving';

export function ReceiptList({ receiving }: { receiving: Receiving }) {
  const t = useText(translatePurchasesText);
  const [openReceiptId, setOpenReceiptId] = useState<string | null>(null);
  const { receipts, searchedReceipts, query } = receiving;
  const openRow = receipts.find(({ receipt }) => receipt.id === openReceiptId);
  if (searchedReceipts.length === 0) {
    const isSearching = query !== '' && receipts.length > 0;
    return (
      <EmptyState
        icon={<PackageOpen className="size-7" />}
        title={t(isSearching ? 'mobileProcurement.empty.notFound' : 'mobileProcurement.receipts.empty')}
      >
        {t(isSearching ? 'mobileProcurement.empty.changeQuery' : 'mobileProcurement.receipts.emptyHint')}
      </EmptyState>
    );
  }
  return (
    <div className="border-t border-line">
      <VirtualRows
        items={searchedReceipts}
        keyOf={({ receipt }) => receipt.id}
        estimateHeight={() => 110}
        resetKey={query}
      >
        {(row) => <ReceiptRow row={row} onOpen={() => setOpenReceiptId(row.receipt.id)} />}
      </VirtualRows>
      {openRow && (
        <ProcurementReceiptSheet
          {...openRow}
          action={
            <Link to={`/purchases/${openRow.purchaseId}`} className={secondaryButtonStyle}>
              {t('mobileProcurement.action.openPurchase')}
            </Link>
          }
          onClose={() => setOpenReceiptId(null)}
        />
      )}
    </div>
  );
}

function ReceiptRow({ row, onOpen }: { row: AcceptedReceiptRow; onOpen: () => void }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const { receipt, line, supplierName, sourceLabel } = row;
  const date = formatDayKey(receipt.receivedDayKey, locale);
  const isVoided = !isNotVoided(receipt);
  return (
    <ButtonRow
      chevron="none"
      aria-label={t('mobileProcurement.receipts.detailsLabel', { product: line.modelName, date })}
      className="border-b border-line"
      onClick={onOpen}
    >
      <RowLine
        end={<Money tone="in">{formatCount(receipt.receivedQuantityPieces, locale, pieceUnitForms)}</Money>}
      >
        {line.modelName}
      </RowLine>
      <RowLine
        quiet
        end={t('mobileProcurement.receipts.unitCost', {
          amount: formatMoneyAmount(receipt.finalUnitCostUzs, locale),
        })}
      >
        <FactText>
          {[supplierName, line.category, line.color, line.sizeRangeText].filter(Boolean).join(' · ')}
        </FactText>
      </RowLine>
      <span className="flex flex-wrap items-center gap-x-2 gap-y-1 text-small text-ink-muted">
        <Badge small tone={isVoided ? 'danger' : 'success'}>
          {t(isVoided ? 'mobileProcurement.receipts.voided' : 'mobileProcurement.receipts.received')}
        </Badge>
        {`${date} · ${sourceLabel}`}
      </span>
      <RowLine
        quiet
        end={<span className="text-action-ink">{t('mobileProcurement.receipts.allDetails')}</span>}
      >
        {t('mobileProcurement.receipts.purchaseFrom', { date: formatDayKey(row.orderedDayKey, locale) })}
      </RowLine>
    </ButtonRow>
  );
}
