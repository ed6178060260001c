/*
 * Reads the stores of the signed-in business, cuts each down to what a report needs and sorts them
 * in the language of the screen. The sorted list passes through useSteady, so a reload that brings
 * equal stores hands callers the same array and starts no new work.
 */
import { compareLocalizedLabels } from '../../../domain/format/collation';
import { useSyncContext } from '../../../session/SyncProvider';
import { loadActiveBusinessStores } from '../../../store/store-context';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveQuery } from '../../../ui/use-live-query';
import type { ReportStoreOption } from '../scope/report-scope';
import { useSteady } from './use-steady';

/** The stores that are open, by name; undefined until they are known. The demo has none. */
export function useReportStores(): readonly ReportStoreOption[] | undefined {
  const { locale } = useLocale();
  const businessId = useSyncContext().session?.user.businessId;
  const stores = useLiveQuery(
    async () => (businessId ? await loadActiveBusinessStores(businessId) : []),
    [businessId],
  );
  // The mapping makes a new array first, so sorting in place leaves the query's own result
  // untouched.
  const options = stores
    ?.map(({ id, name, color }) => ({ id, name, color }))
    .sort((left, right) =>
      compareLocalizedLabels({
        left: left.name,
        right: right.name,
        leftStableKey: left.id,
        rightStableKey: right.id,
        locale,
      }),
    );
  return useSteady(options);
}
