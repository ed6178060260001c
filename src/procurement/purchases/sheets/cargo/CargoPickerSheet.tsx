// Ordered goods that lie in no cargo yet.

import { PackageSearch } from 'lucide-react';
import { useRef, useState } from 'react';
import { formatCount } from '../../../../domain/format/numbers';
import { pieceUnitForms } from '../../../../domain/text/unit-forms';
import { Badge } from '../../../../ui/Badge';
import { BottomSheet } from '../../../../ui/BottomSheet';
import { EmptyState } from '../../../../ui/EmptyState';
import { FactText } from '../../../../ui/FactText';
import { ButtonRow } from '../../../../ui/ListRow';
import { useLocale } from '../../../../ui/LocaleProvider';
import { PickerSearch } from '../../../../ui/PickerSearch';
import { useText } from '../../../../ui/use-text';
import { VirtualRows } from '../../../../ui/VirtualRows';
import { searchRows } from '../../../rules/search-query';
import type { TransitLineRow } from '../../overview/procurement-overview';
import { translateCargoText } from './cargo-texts';

interface CargoPickerSheetProps {
  rows: readonly TransitLineRow[];
  onPick: (row: TransitLineRow) => void;
  onClose: () => void;
}

export function CargoPickerSheet({ rows, onPick, onClose }: CargoPickerSheetProps) {
  const t = useText(translateCargoText);
  const searchRef = useRef<HTMLInputElement>(null);
  const [query, setQuery] = useState('');
  const found = searchRows(rows, query);
  return (
    <BottomSheet
      title={t('mobileProcurement.cargo.pickerTitle')}
      description={t('mobileProcurement.cargo.pickerDescription')}
      initialFocusRef={searchRef}
      onClose={onClose}
    >
      <PickerSearch
        inputRef={searchRef}
        label={t('mobileProcurement.cargo.pickerSearchLabel')}
        placeholder={t('mobileProcurement.cargo.pickerSearchPlaceholder')}
        value={query}
        onChange={setQuery}
      />
      {found.length === 0 ? (
        <EmptyState
          icon={<PackageSearch className="size-7" />}
          title={t('mobileProcurement.cargo.pickerEmpty')}
        />
      ) : (
        <VirtualRows
          items={found}
          keyOf={({ purchaseLineId }) => purchaseLineId}
          estimateHeight={() => 92}
          resetKey={query}
        >
          {(row) => <PickerRow row={row} onPick={onPick} />}
        </VirtualRows>
      )}
    </BottomSheet>
  );
}

function PickerRow({ row, onPick }: { row: TransitLineRow; onPick: (row: TransitLineRow) => void }) {
  const { locale } = useLocale();
  const t = useText(translateCargoText);
  const details = [row.category, row.color, row.sizeRangeText].filter(Boolean).join(' · ');
  return (
    <ButtonRow
      chevron="none"
      disabled={row.hasBlockingSyncIssue}
      onClick={() => onPick(row)}
      className="border-b border-line"
    >
      <span className="flex flex-wrap items-start gap-x-3">
        <span className="min-w-0 flex-[1_1_8rem]">
          <span className="block text-small text-ink-muted wrap-anywhere">{row.supplierName}</span>
          <span className="flex flex-wrap items-center gap-x-2">
            <span className="font-semibold wrap-anywhere">{row.modelName}</span>
            <Badge small tone="warning">
              {t('mobileProcurement.cargo.none')}
            </Badge>
          </span>
          {details && (
            <span className="block text-small text-ink-muted">
              <FactText>{details}</FactText>
            </span>
          )}
        </span>
        <span className="ml-auto text-right">
          <span className="block font-semibold">
            {formatCount(row.unassignedQuantityPieces, locale, pieceUnitForms)}
          </span>
          <span className="block text-small font-medium text-action-ink">
            {t('mobileProcurement.cargo.add')}
          </span>
        </span>
      </span>
    </ButtonRow>
  );
}
