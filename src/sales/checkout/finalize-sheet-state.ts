// What happens at the checkout: typed entries, failures, and the taps that lead out of it.
import { useMemo, useState } from 'react';
import { useCustomerCreditReturnReady } from '../../accounting/payments/use-customer-credit-return-ready';
import { type MoneyConfig, sumMoneyAmounts } from '../../domain/format/money';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { useLocale } from '../../ui/LocaleProvider';
import { useLatest } from '../../ui/use-latest';
import { type CheckoutEntries, keepCheckoutEntries, readCheckoutEntries } from '../drafts/draft-memory';
import type { SaleViewLine, SaleViewModel } from '../view-model/view-model-types';
import { findCostFixLine, generalErrorText, type LocalErrorKind } from './finalize-sheet-blockers';
import { isSameDeal, priceCheckout, startingEntries } from './finalize-sheet-model';
import { buildFinalizeRequest } from './finalize-sheet-request';
import type { Checkout, WaitingCheckout } from './finalize-sheet-types';
import { type CheckoutWords, checkoutWords } from './finalize-sheet-words';
import type { Finalize } from './use-finalize';

/** Nobody has read a message sooner: until then another tap is the second half of the one that brought it. */
const readingMs = 1_000;

export interface FinalizeSheetProps {
  finalize: Finalize;
  draft: SaleDraft;
  viewModel: SaleViewModel;
  moneyConfig: MoneyConfig;
}

export interface FinalizeSheetState {
  checkout: Checkout;
  words: CheckoutWords;
  generalError: string | null;
  /** Above 0 while the print window can't be opened. */
  printFailures: number;
  change: (entries: Partial<CheckoutEntries>) => void;
  confirm: () => Promise<void>;
  fixCost: (line: SaleViewLine) => void;
  print: () => void;
}

export function useFinalizeSheet({
  finalize,
  draft,
  viewModel: { saleType, total, lines, selectedCustomer, correction },
  moneyConfig,
}: FinalizeSheetProps): FinalizeSheetState {
  const { canFixCost } = finalize;
  const { locale } = useLocale();
  const canKeepCustomerCredit = useCustomerCreditReturnReady();
  const { customerId } = draft;
  const begin = () => ({
    customerId,
    entries: readCheckoutEntries(draft) ?? startingEntries(correction),
  });
  const [entered, setEntered] = useState(begin);
  // In another window another customer may be chosen meanwhile: the checkout must not sell to him on debt because the one
  // before him had no money.
  if (entered.customerId !== customerId) setEntered(begin);
  const { entries } = entered;
  const [localError, setLocalError] = useState<LocalErrorKind | null>(null);
  const [printFailures, setPrintFailures] = useState(0);

  const words = useMemo(() => checkoutWords(locale, moneyConfig), [locale, moneyConfig]);
  const checkout = useMemo(
    () =>
      priceCheckout(
        { saleType, total, moneyConfig, lines, selectedCustomer, correction, canFixCost },
        entries,
        canKeepCustomerCredit,
      ),
    [
      saleType,
      total,
      moneyConfig,
      lines,
      selectedCustomer,
      correction,
      canFixCost,
      entries,
      canKeepCustomerCredit,
    ],
  );
  /** What he counts the money for: meanwhile another phone may spend what the customer had with the shop. */
  const [seen, setSeen] = useState({ draft: checkout.draft, toldAt: Number.NEGATIVE_INFINITY });

  function clearErrors() {
    setLocalError(null);
    finalize.clearSubmissionError();
  }

  /** The first tap after a sum or the customer has changed only says so. */
  function asksToLookAgain(): boolean {
    const now = performance.now();
    if (isSameDeal(checkout, priceCheckout(seen.draft, entries, canKeepCustomerCredit))) {
      return now < seen.toldAt + readingMs;
    }
    clearErrors();
    setLocalError('changed');
    setSeen({ draft: checkout.draft, toldAt: now });
    return true;
  }
  const latest = useLatest(asksToLookAgain);
  const checkoutNow = (): WaitingCheckout => ({
    request: buildFinalizeRequest(checkout, words),
    asksToLookAgain: () => latest.current(),
  });

  return {
    checkout,
    words,
    generalError: generalErrorText(checkout, { ...finalize, localError }, words),
    printFailures,
    change(changes) {
      clearErrors();
      const changed = { ...entries, ...changes };
      setEntered({ customerId, entries: changed });
      keepCheckoutEntries(draft, changed);
    },
    async confirm() {
      if (asksToLookAgain()) return;
      clearErrors();
      try {
        const costFixLine = findCostFixLine(checkout);
        if (costFixLine === null) await finalize.submitFinalize(checkoutNow());
        else finalize.openCostFix(costFixLine, checkoutNow());
      } catch {
        setLocalError('submit');
      }
    },
    fixCost(line) {
      clearErrors();
      try {
        finalize.openCostFix(line, checkoutNow());
      } catch {
        setLocalError('prepare');
      }
    },
    print() {
      try {
        const discount = checkout.kind === 'sale' ? checkout.discount : 0;
        const hasOpened = finalize.printDraftReceipt({
          subtotalLabel: words.money(sumMoneyAmounts(lines.map(({ lineTotal }) => lineTotal))),
          discountLabel: discount > 0 ? words.money(discount) : null,
          totalLabel: words.money(checkout.discountedTotal),
        });
        setPrintFailures((failures) => (hasOpened ? 0 : failures + 1));
      } catch {
        setPrintFailures((failures) => failures + 1);
      }
    },
  };
}
