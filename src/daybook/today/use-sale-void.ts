import { useState } from 'react';
import type { VoidConfirmation } from '../../accounting/voids/VoidSaleSheet';
import { voidSale } from '../../accounting/voids/void-mutators';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { type TodayTextKey, translateTodayText } from './today-texts';
import type { TodaySaleRow } from './today-view-model-types';

/** The sale whose void is being asked for. One that is voided elsewhere meanwhile stays, so that the sheet can say so. */
export function useSaleVoid(sales: readonly TodaySaleRow[]) {
  const t = useText(translateTodayText);
  const toast = useToast();
  const voiding = useSingleRun();
  const [saleId, setSaleId] = useState<string | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const sale = sales.find(({ id }) => id === saleId) ?? null;
  const feedback = (outcome: 'error' | 'local' | 'shared'): TodayTextKey =>
    `today.feedback.void.${sale?.isReturn ? 'return' : 'sale'}.${outcome}`;

  async function confirm(confirmation: VoidConfirmation) {
    setFailed(false);
    try {
      await voidSale(confirmation);
    } catch (error) {
      setFailed(true);
      throw error instanceof Error ? error : new Error(t(feedback('error')));
    }
    setSaleId(null);
    toast.success(t(feedback(isRemoteSyncEnabled() ? 'shared' : 'local')));
  }

  return {
    sale,
    isSubmitting: voiding.isRunning,
    errorMessage: hasFailed ? t(feedback('error')) : null,
    ask: ({ id }: TodaySaleRow) => {
      setFailed(false);
      setSaleId(id);
    },
    close: () => setSaleId(null),
    confirm: (confirmation: VoidConfirmation) => voiding.run(() => confirm(confirmation)),
  };
}
