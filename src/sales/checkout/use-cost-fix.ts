// A missing unit cost, entered in the middle of a checkout that then goes on by itself.
import { useRef, useState } from 'react';
import { toMoneyInputText } from '../../domain/format/money';
import { readNumber } from '../../domain/format/typed-numbers';
import { setVariantUnitCost } from '../../inventory/variant-settings';
import { triggerErrorHaptic, triggerSuccessHaptic } from '../../ui/haptics';
import { useSingleRun } from '../../ui/use-single-run';
import type { SaleViewLine } from '../view-model/view-model-types';
import type { CostFixErrorKind, CostFixSheetProps } from './CostFixSheet';
import type { WaitingCheckout } from './finalize-sheet-types';

interface CostFix {
  line: SaleViewLine;
  inputText: string;
  errorKind: CostFixErrorKind | null;
  /** The checkout that waits for the cost. */
  waiting: WaitingCheckout | null;
}

export interface CostFixState {
  openCostFix: (line: SaleViewLine, waiting?: WaitingCheckout) => void;
  closeCostFix: () => void;
  /** For `CostFixSheet`; null while it is closed. */
  costFixSheet: Omit<CostFixSheetProps, 'moneyConfig'> | null;
}

export function useCostFix({
  submitFinalize,
  clearSubmissionError,
}: {
  submitFinalize: (checkout: WaitingCheckout) => Promise<unknown>;
  clearSubmissionError: () => void;
}): CostFixState {
  const [costFix, setCostFix] = useState<CostFix | null>(null);
  const saving = useSingleRun();
  // Set between a tap and the next render, so it does not live in the state.
  const isClosingRef = useRef(false);

  const closeCostFix = () => setCostFix(null);
  const showError = (errorKind: CostFixErrorKind) => {
    void triggerErrorHaptic();
    setCostFix((current) => current && { ...current, errorKind });
  };

  function openCostFix(line: SaleViewLine, waiting: WaitingCheckout | null = null) {
    isClosingRef.current = false;
    clearSubmissionError();
    setCostFix({ line, inputText: toMoneyInputText(line.defaultUnitCost), errorKind: null, waiting });
  }

  async function saveCostFix({ line, inputText, waiting }: CostFix) {
    if (isClosingRef.current) return;
    const { value: unitCost } = readNumber(inputText, 'positiveWhole');
    if (unitCost === null) return showError('invalidInput');

    setCostFix((current) => current && { ...current, errorKind: null });
    const isSaved = await setVariantUnitCost(line.variantId, unitCost).then(
      () => true,
      () => false,
    );
    if (!isSaved) return showError('saveFailed');
    void triggerSuccessHaptic();
    closeCostFix();
    // What has changed while the cost was typed, he has not seen.
    if (waiting !== null && !waiting.asksToLookAgain()) await submitFinalize(waiting);
  }

  return {
    openCostFix,
    closeCostFix,
    costFixSheet: costFix && {
      line: costFix.line,
      costFixInput: costFix.inputText,
      errorKind: costFix.errorKind,
      isSaving: saving.isRunning,
      onCostFixInputChange: (inputText) => setCostFix({ ...costFix, inputText, errorKind: null }),
      onBeforeClose() {
        if (saving.isRunningNow()) return false;
        isClosingRef.current = true;
        return true;
      },
      onClose: closeCostFix,
      onSave: () => void saving.run(() => saveCostFix(costFix)),
    },
  };
}
