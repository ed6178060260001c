import { shareOrCopyText } from '../../platform/share-or-copy';
import { useOptionalSyncContext } from '../../session/SyncProvider';
import { useLocale } from '../../ui/LocaleProvider';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import type { CustomerDetailViewModel } from './model/customer-detail-model';
import type { TimelineDetails } from './model/timeline-item';
import { buildPaymentShareText, buildSaleShareText } from './timeline/share-texts';
import { translateTimelineText } from './timeline/timeline-texts';

/** Sends the customer the receipt of a sale or a payment. */
export function useReceiptSharing({ customer }: CustomerDetailViewModel, customerBalance: number) {
  const { locale } = useLocale();
  const t = useText(translateTimelineText);
  const toast = useToast();
  const { run } = useSingleRun();
  const user = useOptionalSyncContext()?.session?.user;

  async function share({ shareReceipt, paymentShareReceipt }: TimelineDetails) {
    const context = {
      customerName: customer.name,
      shopName: customer.shopName,
      customerBalance,
      businessName: user?.businessDisplayName ?? null,
      locale,
    };
    const text = shareReceipt
      ? buildSaleShareText({ ...context, receipt: shareReceipt })
      : paymentShareReceipt && buildPaymentShareText({ ...context, receipt: paymentShareReceipt });
    if (!text) return;
    try {
      const outcome = await shareOrCopyText(t('customers.share.action'), text);
      if (outcome === 'copied') toast.success(t('customers.share.copied'));
    } catch {
      toast.error(t('customers.share.failed'));
    }
  }

  // Beside an open share sheet a second one is refused, and the text would go to the clipboard.
  return (details: TimelineDetails) => void run(() => share(details));
}
