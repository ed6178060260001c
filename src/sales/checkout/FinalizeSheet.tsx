// The checkout: what is sold, how it is paid, and what the customer owes afterwards.
import { Printer } from 'lucide-react';
import { useId } from 'react';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { IconButton } from '../../ui/IconButton';
import { printRefusal } from '../../ui/print-window';
import { CorrectionReviewTable } from './CorrectionReviewTable';
import { FinalizeAlerts, FinalizeFooterBar } from './FinalizeFooter';
import { FinalizePaymentSection } from './FinalizePaymentSection';
import { FinalizeDiscountTotals, FinalizeReceiptSection } from './FinalizeReceiptSection';
import { FinalizeReturnSection } from './FinalizeReturnSection';
import { findBlocker, findCostFixLine, findFieldError } from './finalize-sheet-blockers';
import { type FinalizeSheetProps, useFinalizeSheet } from './finalize-sheet-state';
import { ReturnedSinceAlert } from './ReturnedSinceAlert';

export function FinalizeSheet(props: FinalizeSheetProps) {
  const { isSubmitting, isSubmittingNow, closeFinalizeSheet } = props.finalize;
  const { correction, isDayKeyToday, dayKeyLabel } = props.viewModel;
  const { checkout, words, generalError, printFailures, ...actions } = useFinalizeSheet(props);
  const printAlertId = useId();

  // One message at a time: while the sheet reports a failure, the field waits and the footer names its error.
  const fieldError = generalError === null ? findFieldError(checkout, words) : null;
  const blocker = findBlocker(checkout, words);
  const isCostFixReady = findCostFixLine(checkout) !== null;

  return (
    <BottomSheet
      fullScreen
      title={words.t(`sales.finalize.title.${correction ? 'correction' : checkout.kind}`)}
      closeDisabled={isSubmitting}
      onBeforeClose={() => !isSubmittingNow()}
      onClose={closeFinalizeSheet}
      headerAction={
        <IconButton
          label={words.t('sales.finalize.action.print')}
          aria-describedby={printFailures > 0 ? printAlertId : undefined}
          disabled={isSubmitting}
          onClick={actions.print}
          className="w-[44px]"
        >
          <Printer className="size-5.5" />
        </IconButton>
      }
      footer={
        <>
          <FinalizeAlerts
            checkout={checkout}
            words={words}
            blocker={blocker === fieldError?.text ? null : blocker}
            generalError={generalError}
          />
          <FinalizeFooterBar
            checkout={checkout}
            words={words}
            isCostFixReady={isCostFixReady}
            hasGeneralError={generalError !== null}
            isSubmitting={isSubmitting}
            isBlocked={blocker !== null && !isCostFixReady}
            onConfirm={actions.confirm}
          />
        </>
      }
    >
      <div className="contents" inert={isSubmitting}>
        {printFailures > 0 && (
          <Alert key={printFailures} id={printAlertId} className="mb-3">
            {words.t(`sales.print.error.${printRefusal()}`)}
          </Alert>
        )}
        {props.draft.correctionSourceSaleId && (
          <ReturnedSinceAlert
            correctedSaleId={props.draft.correctionSourceSaleId}
            lines={checkout.draft.lines}
            words={words}
          />
        )}
        <FinalizeReceiptSection
          checkout={checkout}
          words={words}
          dayKeyLabel={isDayKeyToday ? null : dayKeyLabel}
          onFixCost={actions.fixCost}
        >
          {checkout.kind === 'sale' && (
            <FinalizeDiscountTotals
              checkout={checkout}
              words={words}
              fieldError={fieldError}
              onChange={actions.change}
            />
          )}
        </FinalizeReceiptSection>
        {checkout.kind === 'return' ? (
          <FinalizeReturnSection checkout={checkout} words={words} onChange={actions.change} />
        ) : (
          <FinalizePaymentSection
            checkout={checkout}
            words={words}
            fieldError={fieldError}
            onChange={actions.change}
          />
        )}
        {checkout.kind === 'sale' && correction && (
          <CorrectionReviewTable
            checkout={checkout}
            correction={correction}
            sourceSaleId={props.draft.correctionSourceSaleId}
            words={words}
          />
        )}
      </div>
    </BottomSheet>
  );
}
