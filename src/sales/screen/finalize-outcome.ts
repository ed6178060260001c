import type { ReturnResolution } from '../../accounting/finalize/finalize-checks';
import type { MoneyConfig } from '../../domain/format/money';
import { formatMoneyAmount } from '../../domain/format/money';
import type { SaleType } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { translateSalesText } from '../texts/sales-texts';

/** What a successful checkout led to, for the notice on the sale screen. */
export type FinalizeOutcome = {
  /** The change waits for the server. */
  isShared: boolean;
  /** The operation is done, but no new draft could be opened after it. */
  draftRecoveryFailed: boolean;
} & (
  | { kind: 'correction' }
  | { kind: 'return'; returnResolution: ReturnResolution; customerCreditAmount: number }
  | { kind: 'sale'; outstandingAmount: number }
);

export function buildFinalizeOutcome({
  isCorrection,
  isShared,
  saleType,
  returnResolution = 'cash',
  outstandingAmount,
  customerCreditAmount = 0,
}: {
  isCorrection: boolean;
  isShared: boolean;
  saleType: SaleType;
  returnResolution?: ReturnResolution | undefined;
  outstandingAmount: number;
  customerCreditAmount?: number | undefined;
}): FinalizeOutcome {
  const common = { isShared, draftRecoveryFailed: false };
  if (isCorrection) return { kind: 'correction', ...common };
  if (saleType === 'return') return { kind: 'return', returnResolution, customerCreditAmount, ...common };
  return { kind: 'sale', outstandingAmount, ...common };
}

export function finalizeFeedbackText({
  outcome,
  locale,
  moneyConfig,
}: {
  outcome: FinalizeOutcome;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
}): string {
  const { topic, amount } = feedbackTopic(outcome);
  const text = translateSalesText(
    locale,
    `sales.new.feedback.${topic}.${outcome.isShared ? 'shared' : 'local'}`,
    { amount: formatMoneyAmount(amount, locale, moneyConfig) },
  );
  return outcome.draftRecoveryFailed
    ? `${text} ${translateSalesText(locale, 'sales.new.feedback.draftRecoveryFailed')}`
    : text;
}

function feedbackTopic(outcome: FinalizeOutcome) {
  switch (outcome.kind) {
    case 'correction':
      return { topic: 'correction', amount: 0 } as const;
    case 'return': {
      const amount = outcome.customerCreditAmount;
      if (outcome.returnResolution === 'cash') return { topic: 'return.cash', amount } as const;
      return { topic: amount > 0 ? 'return.credit' : 'return.debtOffset', amount } as const;
    }
    case 'sale': {
      const amount = outcome.outstandingAmount;
      return { topic: amount > 0 ? 'sale.debt' : 'sale.paid', amount } as const;
    }
  }
}
