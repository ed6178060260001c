import { isRemoteSyncEnabled } from '../../../platform/run-mode';
import type { Text } from '../../../ui/use-text';
import type { SheetTextKey } from './sheet-texts';

/** What the customer is told about his money stays long enough to be read out. */
export const moneyToastMs = 4_500;

export function withServerNotice(text: string, t: Text<SheetTextKey>): string {
  return isRemoteSyncEnabled() ? `${text} ${t('customers.detail.payment.pendingServer')}` : text;
}
