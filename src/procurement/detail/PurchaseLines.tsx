import { PackageSearch } from 'lucide-react';
import { useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import { Band } from '../../ui/Band';
import { EmptyState } from '../../ui/EmptyState';
import { SearchField } from '../../ui/SearchField';
import { useText } from '../../ui/use-text';
import { matchesSearchQuery } from '../rules/search-query';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchasePartProps } from './model/purchase-sheet';
import { PurchaseLineCard } from './PurchaseLineCard';

/** So many lines are seen without looking for one. */
const linesWithoutSearch = 3;

export function PurchaseLines({ view, onOpen }: PurchasePartProps) {
  const t = useText(translatePurchaseDetailText);
  const [typedQuery, setQuery] = useState('');
  const hasSearch = view.lineRows.length > linesWithoutSearch;
  // A field that has gone no longer hides anything.
  const query = hasSearch ? typedQuery : '';
  const shownRows = view.lineRows.filter(({ line }) =>
    matchesSearchQuery(query, [line.modelName, line.category, line.color, line.sizeRangeText]),
  );
  return (
    <>
      {hasSearch && (
        <SearchField
          label={t('mobilePurchaseDetail.lines.searchLabel')}
          placeholder={t('mobilePurchaseDetail.lines.searchPlaceholder')}
          maxLength={textLengthLimits.searchQuery}
          value={typedQuery}
          onChange={setQuery}
          className="mx-4 mb-2"
        />
      )}
      {shownRows.map((row) => (
        <PurchaseLineCard key={row.line.id} row={row} view={view} onOpen={onOpen} />
      ))}
      {shownRows.length === 0 && (
        <Band>
          <EmptyState
            icon={<PackageSearch className="size-7" />}
            title={t('mobilePurchaseDetail.lines.emptyTitle')}
          >
            {t('mobilePurchaseDetail.lines.emptyDetail')}
          </EmptyState>
        </Band>
      )}
    </>
  );
}
