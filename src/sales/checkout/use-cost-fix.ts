// A missing unit cost, entered in the middle of a checkout that then goes on by itself.
import { useRef, useState } from 'react';
import { setVariantUnitCost } from '../../catalog/variant-settings';
import { toMoneyInputText } from '../../domain/format/money';
import { parsePositiveInteger } from '../../domain/format/whole-number-input';
import { triggerErrorHaptic, triggerSuccessHaptic } from '../../ui/haptics';
import type { SaleViewLine } from '../view-model/view-model-types';
import type { CostFixErrorKind, CostFixSheetProps } from './CostFixSheet';
import type { CheckoutRequest } from './finalize-sheet-types';

interface CostFix {
  line: SaleViewLine;
  inputText: string;
  errorKind: CostFixErrorKind | null;
  /** The checkout that waits for the cost. */
  pendingRequest: CheckoutRequest | null;
}

export interface CostFixState {
  openCostFix: (line: SaleViewLine, pendingRequest?: CheckoutRequest) => void;
  closeCostFix: () => void;
  /** For `CostFixSheet`; null while it is closed. */
  costFixSheet: Omit<CostFixSheetProps, 'moneyConfig'> | null;
}

export function useCostFix({
  submitFinalize,
  clearSubmissionError,
}: {
  submitFinalize: (request: CheckoutRequest) => Promise<unknown>;
  clearSubmissionError: () => void;
}): CostFixState {
  const [costFix, setCostFix] = useState<CostFix | null>(null);
  const [isSaving, setSaving] = useState(false);
  // Two quick taps come before the next render, so the guards don't live in the state.
  const isSavingRef = useRef(false);
  const isClosingRef = useRef(false);

  const closeCostFix = () => setCostFix(null);
  const showError = (errorKind: CostFixErrorKind) => {
    void triggerErrorHaptic();
    setCostFix((current) => current && { ...current, errorKind });
  };

  function openCostFix(line: SaleViewLine, pendingRequest: CheckoutRequest | null = null) {
    isClosingRef.current = false;
    clearSubmissionError();
    setCostFix({ line, inputText: toMoneyInputText(line.defaultUnitCost), errorKind: null, pendingRequest });
  }

  async function saveCostFix({ line, inputText, pendingRequest }: CostFix) {
    if (isSavingRef.current || isClosingRef.current) return;
    const unitCost = readUnitCost(inputText);
    if (unitCost === null) return showError('invalidInput');

    isSavingRef.current = true;
    setSaving(true);
    setCostFix((current) => current && { ...current, errorKind: null });
    try {
      const isSaved = await setVariantUnitCost(line.variantId, unitCost).then(
        () => true,
        () => false,
      );
      if (!isSaved) return showError('saveFailed');
      void triggerSuccessHaptic();
      closeCostFix();
      if (pendingRequest !== null) await submitFinalize(pendingRequest);
    } finally {
      isSavingRef.current = false;
      setSaving(false);
    }
  }

  return {
    openCostFix,
    closeCostFix,
    costFixSheet: costFix && {
      line: costFix.line,
      costFixInput: costFix.inputText,
      errorKind: costFix.errorKind,
      isSaving,
      onCostFixInputChange: (inputText) => setCostFix({ ...costFix, inputText, errorKind: null }),
      onBeforeClose() {
        if (isSavingRef.current) return false;
        isClosingRef.current = true;
        return true;
      },
      onClose: closeCostFix,
      onSave: () => void saveCostFix(costFix),
    },
  };
}

function readUnitCost(text: string): number | null {
  try {
    return parsePositiveInteger(text);
  } catch {
    return null;
  }
}
