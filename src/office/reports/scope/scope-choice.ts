import type { ReportScopeMode, ReportStoreOption, ReportStoreScope } from './report-scope';

interface Choice {
  scope: ReportStoreScope;
  stores: readonly ReportStoreOption[];
  currentStoreId: string | null;
}

/** What the sheet opens with: only stores that are still there can be chosen. */
export function initialScopeSelection({ scope, stores, currentStoreId }: Choice): ReportStoreScope {
  const storeIds = scope.storeIds.filter((storeId) => stores.some(({ id }) => id === storeId));
  return chooseScopeMode({ scope: { mode: scope.mode, storeIds }, stores, currentStoreId }, scope.mode);
}

/** Choosing the mode that is chosen already keeps its stores. */
export function chooseScopeMode(
  { scope, stores, currentStoreId }: Choice,
  mode: ReportScopeMode,
): ReportStoreScope {
  const chosen = scope.mode === mode ? scope.storeIds : [];
  const everyId = stores.map(({ id }) => id);
  if (mode === 'compare') return { mode, storeIds: chosen.length > 0 ? chosen : everyId };
  if (mode !== 'store') return { mode, storeIds: [] };
  const own = everyId.find((storeId) => storeId === currentStoreId);
  return { mode, storeIds: [chosen[0] ?? own ?? everyId[0] ?? []].flat() };
}

/** One store always stays. */
export function toggleComparedStore({ mode, storeIds }: ReportStoreScope, storeId: string): ReportStoreScope {
  if (!storeIds.includes(storeId)) return { mode, storeIds: [...storeIds, storeId] };
  return { mode, storeIds: storeIds.length === 1 ? storeIds : storeIds.filter((id) => id !== storeId) };
}
