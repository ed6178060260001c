import { useState } from 'react';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import type { VoidConfirmation } from './VoidSaleSheet';
import { voidSale } from './void-mutators';

interface VoidableRow {
  id: string;
  isReturn: boolean;
}

export type VoidOutcome = 'error' | 'local' | 'shared';

/**
 * The sale of a list whose void is being asked for. One that is voided elsewhere meanwhile stays, so that the sheet can
 * say so.
 */
export function useSaleVoid<Row extends VoidableRow>(
  findSale: (saleId: string) => Row | undefined,
  feedbackOf: (kind: 'sale' | 'return', outcome: VoidOutcome) => string,
) {
  const toast = useToast();
  const voiding = useSingleRun();
  const [saleId, setSaleId] = useState<string | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const sale = (saleId !== null && findSale(saleId)) || null;
  const feedback = (outcome: VoidOutcome) => feedbackOf(sale?.isReturn ? 'return' : 'sale', outcome);

  async function confirm(confirmation: VoidConfirmation) {
    setFailed(false);
    try {
      await voidSale(confirmation);
    } catch (error) {
      setFailed(true);
      throw error instanceof Error ? error : new Error(feedback('error'));
    }
    // By now the sheet may ask about another sale.
    setSaleId((current) => (current === confirmation.saleId ? null : current));
    toast.success(feedback(isRemoteSyncEnabled() ? 'shared' : 'local'));
  }

  return {
    sale,
    isSubmitting: voiding.isRunning,
    errorMessage: hasFailed ? feedback('error') : null,
    ask: (id: string) => {
      setFailed(false);
      setSaleId(id);
    },
    close: () => setSaleId(null),
    confirm: (confirmation: VoidConfirmation) => voiding.run(() => confirm(confirmation)),
  };
}
