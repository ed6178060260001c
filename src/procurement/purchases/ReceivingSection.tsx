import { PackageCheck } from 'lucide-react';
import { formatNumber } from '../../domain/format/numbers';
import { textLengthLimits } from '../../domain/records/limits';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Chip } from '../../ui/Choice';
import { EmptyState } from '../../ui/EmptyState';
import { SearchIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { ScrollRow } from '../../ui/ScrollRow';
import { SearchField } from '../../ui/SearchField';
import { TabStrip } from '../../ui/TabStrip';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { translateProcurementText } from '../ui/procurement-texts';
import type { ProcurementOverview } from './overview/procurement-overview';
import { translatePurchasesText } from './purchases-texts';
import { ReceiptList } from './ReceiptList';
import type { PurchaseSheetsState } from './sheets/use-purchase-sheets';
import { TransitLineCard } from './TransitLineCard';
import type { Receiving } from './use-receiving';

interface ReceivingSectionProps {
  overview: ProcurementOverview;
  receiving: Receiving;
  sheets: PurchaseSheetsState;
  onOpenCargoes: () => void;
}

export function ReceivingSection({ overview, receiving, sheets, onOpenCargoes }: ReceivingSectionProps) {
  const t = useText(translatePurchasesText);
  const { view, receiptCount } = receiving;
  const waitingCount = overview.unassignedTransitLineRows.length;
  const isTransit = view === 'transit';
  const hasSearch = isTransit ? waitingCount > 0 : receiptCount > 0;
  return (
    <Band>
      <div className="flex flex-wrap items-center">
        <TabStrip
          label={t('mobileProcurement.receiving.stateLabel')}
          tabs={[
            { value: 'transit', label: t('mobileProcurement.receiving.waiting'), count: waitingCount },
            { value: 'accepted', label: t('mobileProcurement.receiving.received'), count: receiptCount },
          ]}
          value={view}
          onChange={receiving.setView}
          className="min-w-0 flex-auto"
        />
        {isTransit && waitingCount > 0 && (
          <Button look="text" className="mr-4 ml-auto" onClick={() => sheets.openCargo()}>
            {t('mobileProcurement.receiving.createCargo')}
          </Button>
        )}
      </div>
      {hasSearch && (
        <SearchField
          label={t('mobileProcurement.receiving.searchLabel')}
          placeholder={t(
            isTransit
              ? 'mobileProcurement.purchases.search.products'
              : 'mobileProcurement.purchases.search.receipts',
          )}
          maxLength={textLengthLimits.searchQuery}
          value={receiving.query}
          onChange={receiving.setQuery}
          className="mx-4 my-2"
        />
      )}
      {isTransit ? (
        <WaitingLines
          receiving={receiving}
          sheets={sheets}
          hasLines={hasSearch}
          onOpenCargoes={onOpenCargoes}
        />
      ) : (
        <ReceiptList receiving={receiving} />
      )}
    </Band>
  );
}

interface WaitingLinesProps extends Omit<ReceivingSectionProps, 'overview'> {
  hasLines: boolean;
}

function WaitingLines({ receiving, sheets, hasLines, onOpenCargoes }: WaitingLinesProps) {
  const today = useLiveTodayDayKey();
  const { shownLines, suppliers, supplierId, query } = receiving;
  if (shownLines.length === 0) {
    return (
      <NothingWaits
        isSearching={hasLines && query !== ''}
        hasCargo={receiving.cargoes.length > 0}
        onOpenCargoes={onOpenCargoes}
      />
    );
  }
  return (
    <>
      {suppliers.length > 1 && <SupplierChips receiving={receiving} />}
      <div className="border-t border-line">
        <VirtualRows
          items={shownLines}
          keyOf={({ purchaseLineId }) => purchaseLineId}
          estimateHeight={() => 161}
          resetKey={`${query}\n${supplierId}`}
        >
          {(row) => <TransitLineCard row={row} today={today} sheets={sheets} />}
        </VirtualRows>
      </div>
    </>
  );
}

function SupplierChips({ receiving }: { receiving: Receiving }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const { searchedLines, suppliers, supplierId, setSupplierId } = receiving;
  const options = [
    {
      supplierId: null,
      supplierName: translateProcurementText(locale, 'mobileProcurement.purchases.allSuppliers'),
      lineCount: searchedLines.length,
    },
    ...suppliers,
  ];
  return (
    <ScrollRow
      role="group"
      aria-label={t('mobileProcurement.receiving.supplierFilter')}
      chosen={supplierId}
      className="gap-2 px-4 pb-2"
    >
      {options.map((option) => (
        <Chip
          key={option.supplierId}
          chosen={option.supplierId === supplierId}
          className="shrink-0"
          onClick={() => setSupplierId(option.supplierId)}
        >
          <span className={option.supplierId === null ? '' : 'max-w-[132px] truncate'}>
            {option.supplierName}
          </span>
          <span className="text-small text-ink-muted">{formatNumber(option.lineCount, locale)}</span>
        </Chip>
      ))}
    </ScrollRow>
  );
}

interface NothingWaitsProps {
  isSearching: boolean;
  hasCargo: boolean;
  onOpenCargoes: () => void;
}

function NothingWaits({ isSearching, hasCargo, onOpenCargoes }: NothingWaitsProps) {
  const t = useText(translatePurchasesText);
  if (isSearching) {
    return (
      <EmptyState icon={<SearchIcon className="size-7" />} title={t('mobileProcurement.empty.notFound')} />
    );
  }
  const icon = <PackageCheck className="size-7" />;
  return hasCargo ? (
    <EmptyState
      icon={icon}
      title={t('mobileProcurement.receiving.empty.allInCargo')}
      action={
        <Button look="secondary" onClick={onOpenCargoes}>
          {t('mobileProcurement.cargo.open')}
        </Button>
      }
    >
      {t('mobileProcurement.receiving.empty.openCargoHint')}
    </EmptyState>
  ) : (
    <EmptyState icon={icon} title={t('mobileProcurement.receiving.empty.none')}>
      {t('mobileProcurement.receiving.empty.createPurchaseHint')}
    </EmptyState>
  );
}
