// Which stores a report speaks of.
import type { LocalCurrentStoreContext } from '../../../domain/records/session';
import { isInCurrentStore } from '../../../store/store-scope';

export type ReportScopeMode = 'current' | 'all' | 'store' | 'compare';

/** As the owner chose it. The store at work and the whole business name no stores. */
export interface ReportStoreScope {
  mode: ReportScopeMode;
  storeIds: readonly string[];
}

export const defaultReportStoreScope: ReportStoreScope = { mode: 'current', storeIds: [] };

export interface ReportStoreOption {
  id: string;
  name: string;
  color: string | null;
}

type StoreAtWork = Pick<LocalCurrentStoreContext, 'storeId' | 'source'>;

/** Whose records count. */
export type RecordScope =
  | { kind: 'all' }
  | { kind: 'current'; storeAtWork: StoreAtWork }
  | { kind: 'stores'; storeIds: readonly string[]; isCompared: boolean };

/**
 * With one store left there is nothing to choose between, and what the closed ones sold and are owed still belongs to the
 * business.
 */
export function resolveReportScope({
  scope: { mode, storeIds },
  stores,
  currentStoreContext,
}: {
  scope: ReportStoreScope;
  stores: readonly ReportStoreOption[];
  currentStoreContext: StoreAtWork | null;
}): RecordScope {
  if (mode === 'all' || stores.length < 2) return { kind: 'all' };
  if (mode === 'current') {
    if (!currentStoreContext) return { kind: 'all' };
    const { storeId, source } = currentStoreContext;
    return { kind: 'current', storeAtWork: { storeId, source } };
  }
  const chosen = storeIds.filter((storeId) => stores.some(({ id }) => id === storeId));
  if (mode === 'store') return { kind: 'stores', storeIds: chosen.slice(0, 1), isCompared: false };
  return {
    kind: 'stores',
    storeIds: chosen.length > 0 ? chosen : stores.map(({ id }) => id),
    isCompared: true,
  };
}

export function isInReportScope(record: { storeId?: string | null }, scope: RecordScope): boolean {
  if (scope.kind === 'all') return true;
  if (scope.kind === 'current') return isInCurrentStore(record, scope.storeAtWork);
  return Boolean(record.storeId) && scope.storeIds.includes(record.storeId ?? '');
}
