import { useState } from 'react';
import type { VoidConfirmation } from '../../accounting/voids/VoidSaleSheet';
import { voidSale } from '../../accounting/voids/void-mutators';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { translateDetailText } from './detail-texts';
import type { CustomerBooks } from './model/customer-books';
import { findSaleRecord } from './model/customer-detail-model';
import { moneyToastMs } from './sheets/money-toasts';

/** The sale, return or debt entry whose void is being asked for. */
export function useSaleVoid(books: CustomerBooks) {
  const t = useText(translateDetailText);
  const toast = useToast();
  const voiding = useSingleRun();
  const [saleId, setSaleId] = useState<string | null>(null);
  const [errorMessage, setErrorMessage] = useState<string | null>(null);
  const sale = findSaleRecord(saleId, books);
  const words = sale?.isDebtEntry ? 'voidDebt' : sale?.isReturn ? 'voidReturn' : 'voidSale';

  async function confirm(confirmation: VoidConfirmation) {
    setErrorMessage(null);
    try {
      await voidSale(confirmation);
    } catch (error) {
      const failure = error instanceof Error ? error : new Error(t(`customers.detail.${words}.error`));
      setErrorMessage(failure.message);
      throw failure;
    }
    setSaleId(null);
    toast.success(t(`customers.detail.${words}.title`), {
      description: t(
        isRemoteSyncEnabled() ? 'customers.detail.void.pendingServer' : `customers.detail.${words}.local`,
      ),
      durationMs: moneyToastMs,
    });
  }

  return {
    sale,
    isSubmitting: voiding.isRunning,
    errorMessage,
    ask: (id: string) => {
      setErrorMessage(null);
      setSaleId(id);
    },
    close: () => setSaleId(null),
    confirm: (confirmation: VoidConfirmation) => voiding.run(() => confirm(confirmation)),
  };
}
