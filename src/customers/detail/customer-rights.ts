import type { DayKey } from '../../domain/format/days';
import type { RoleCapabilities } from '../../session/roles';

interface CustomerEntry {
  isDebtEntry: boolean;
  dayKey: DayKey;
  isOtherStore: boolean;
}

/** On this page a seller takes back nothing but what he has written down as a debt in his store today. */
export function canTakeBack(
  { isDebtEntry, dayKey, isOtherStore }: CustomerEntry,
  { isOwner, canVoidSales }: RoleCapabilities,
  today: DayKey,
): boolean {
  return isOwner || (canVoidSales && isDebtEntry && dayKey === today && !isOtherStore);
}
