import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { Money } from '../../ui/Money';
import { shortageTexts } from './finalize-sheet-blockers';
import { confirmLabel, footerSummary } from './finalize-sheet-footer';
import type { Checkout } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

export function FinalizeAlerts({
  checkout,
  words,
  blocker,
  generalError,
}: {
  checkout: Checkout;
  words: CheckoutWords;
  /** Null when the field concerned already shows it. */
  blocker: string | null;
  generalError: string | null;
}) {
  const shortages = shortageTexts(checkout, words);
  if (shortages.length === 0 && blocker === null && generalError === null) return null;
  return (
    <div className="grid max-h-[30dvh] basis-full grid-cols-[minmax(0,1fr)] gap-2 overflow-y-auto">
      {shortages.length > 0 ? (
        <Alert tone="warning">
          <h3 className="font-medium">{words.t('sales.finalize.blocker.stock.title')}</h3>
          <ul>
            {shortages.map((text) => (
              <li key={text}>{text}</li>
            ))}
          </ul>
        </Alert>
      ) : (
        blocker !== null && <Alert tone="warning">{blocker}</Alert>
      )}
      {generalError !== null && <Alert>{generalError}</Alert>}
    </div>
  );
}

export function FinalizeFooterBar({
  checkout,
  words,
  isCostFixReady,
  hasGeneralError,
  isSubmitting,
  isBlocked,
  onConfirm,
}: {
  checkout: Checkout;
  words: CheckoutWords;
  isCostFixReady: boolean;
  hasGeneralError: boolean;
  isSubmitting: boolean;
  isBlocked: boolean;
  onConfirm: () => void;
}) {
  const { label, amount, meta } = footerSummary(checkout, words);
  const confirmText = (isBusy: boolean) =>
    confirmLabel(checkout, { isCostFixReady, hasGeneralError, isSubmitting: isBusy }, words);
  return (
    <>
      <div className="flex-[1_1_9rem]">
        <div className="text-small text-ink-muted">{label}</div>
        <Money size="title">{words.money(amount)}</Money>
        {meta !== '' && <div className="text-small text-ink-muted">{meta}</div>}
      </div>
      <Button
        disabled={isBlocked && !isSubmitting}
        aria-disabled={isSubmitting || undefined}
        busy={isSubmitting}
        busyLabel={confirmText(true)}
        onClick={onConfirm}
      >
        {confirmText(false)}
      </Button>
    </>
  );
}
