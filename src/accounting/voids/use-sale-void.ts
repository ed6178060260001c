import { useState } from 'react';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import type { ToastOptions } from '../../ui/toast-list';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import type { VoidConfirmation, VoidSaleSheetProps } from './VoidSaleSheet';
import { voidSale } from './void-mutators';

interface VoidableRow {
  id: string;
  isReturn: boolean;
  isDebtEntry?: boolean;
}

/** How the screen speaks of the outcome. */
export interface VoidWords {
  failure: string;
  success: string;
  successOptions?: ToastOptions;
}

type SheetOfSale = Omit<VoidSaleSheetProps, 'customerLabel' | 'saleDateLabel'>;

/**
 * The sale of a list whose void is being asked for. It stays until it is answered, also when it is voided elsewhere or
 * the list goes on to the next day: the sheet holds what was entered.
 */
export function useSaleVoid<Row extends VoidableRow>(
  findSale: (saleId: string) => Row | null | undefined,
  wordsOf: (sale: Row | null, isShared: boolean) => VoidWords,
) {
  const toast = useToast();
  const voiding = useSingleRun();
  const [asked, setAsked] = useState<Row | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const sale = asked && (findSale(asked.id) ?? asked);
  const words = () => wordsOf(sale, isRemoteSyncEnabled());

  async function confirm(confirmation: VoidConfirmation) {
    setFailed(false);
    try {
      await voidSale(confirmation);
    } catch (error) {
      setFailed(true);
      throw error instanceof Error ? error : new Error(words().failure);
    }
    // By now the sheet may ask about another sale.
    setAsked((current) => (current?.id === confirmation.saleId ? null : current));
    const { success, successOptions } = words();
    toast.success(success, successOptions);
  }

  const sheet: SheetOfSale | null = sale && {
    saleId: sale.id,
    isReturn: sale.isReturn,
    isDebtEntry: sale.isDebtEntry,
    isSubmitting: voiding.isRunning,
    errorMessage: hasFailed ? words().failure : null,
    onClose: () => setAsked(null),
    onConfirm: (confirmation) => voiding.run(() => confirm(confirmation)),
  };
  return {
    sale,
    /** For the `VoidSaleSheet`, while one is asked for. */
    sheet,
    ask: (id: string) => {
      setFailed(false);
      setAsked(findSale(id) ?? null);
    },
  };
}
