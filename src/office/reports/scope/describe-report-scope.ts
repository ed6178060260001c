/*
 * Turns a chosen report scope into the short label and store colour that name it on screen. The
 * mode decides first, then the store list supplies name and colour for a single store. A null
 * colour means the label stands for no one store with a colour of its own.
 */
import { formatCount } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';
import { storePointUnitForms } from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';
import type { ReportStoreOption, ReportStoreScope } from './report-scope';

export interface ScopeDescription {
  label: string;
  color: string | null;
}

export function describeReportScope({
  scope: { mode, storeIds },
  stores,
  currentStoreId,
  locale,
}: {
  scope: ReportStoreScope;
  stores: readonly ReportStoreOption[];
  currentStoreId: string | null;
  locale: UiLocale;
}): ScopeDescription {
  if (mode === 'all') return { label: translateReportsText(locale, 'mobileReports.scope.all'), color: null };
  if (mode === 'compare') {
    // An empty choice in compare mode means every store, so with none chosen out of 4 the label
    // counts 4.
    const count = formatCount(storeIds.length || stores.length, locale, storePointUnitForms);
    return { label: translateReportsText(locale, 'mobileReports.scope.compare', { count }), color: null };
  }
  const storeId = mode === 'store' ? storeIds[0] : currentStoreId;
  const store = stores.find(({ id }) => id === storeId);
  if (store) return { label: store.name, color: store.color };
  // The id may be null or belong to a store no longer in the list; a general label for the mode
  // then stands in.
  const unknown = mode === 'store' ? 'mobileReports.storeScope.singleStore' : 'mobileReports.scope.current';
  return { label: translateReportsText(locale, unknown), color: null };
}
