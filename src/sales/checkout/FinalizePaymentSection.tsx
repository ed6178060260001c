import { ArrowRight } from 'lucide-react';
import { AmountRow } from '../../ui/AmountRow';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { Choice } from '../../ui/Choice';
import { Money } from '../../ui/Money';
import { NumberField } from '../../ui/NumberField';
import { useFocusOnOpen } from '../../ui/use-focus-on-open';
import type { CheckoutEntries } from '../drafts/draft-memory';
import {
  HelpHeading,
  PaymentMethodChoice,
  SpokenLabel,
  SummaryChips,
  TransferRecipientField,
} from './CheckoutFields';
import type { FieldError } from './finalize-sheet-blockers';
import { type CustomerBalancePreview, customerBalancePreview, paymentChips } from './finalize-sheet-sections';
import type { SaleCheckout } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

const paymentModes = ['full', 'partial', 'debt'] as const;

interface PaymentPartProps {
  checkout: SaleCheckout;
  words: CheckoutWords;
  fieldError: FieldError | null;
  onChange: (entries: Partial<CheckoutEntries>) => void;
}

export function FinalizePaymentSection({ checkout, words, fieldError, onChange }: PaymentPartProps) {
  const { entries, requiresFullPayment, paymentMode } = checkout;
  const { t } = words;
  const balance = customerBalancePreview(checkout, words);
  return (
    <Band aria-label={t('sales.finalize.payment.heading')} className="px-4 pt-2 pb-4">
      <HelpHeading
        heading={t('sales.finalize.payment.heading')}
        helpLabel={t('sales.finalize.payment.help.aria')}
        note={words.withAmount('sales.finalize.payment.summary.due', checkout.discountedTotal)}
      >
        {t(`sales.finalize.payment.help.${requiresFullPayment ? 'retail' : 'wholesale'}`)}
      </HelpHeading>
      {requiresFullPayment ? (
        <p className="text-small text-ink-muted">{t('sales.finalize.payment.retailOnly')}</p>
      ) : (
        <Choice
          label={t('sales.finalize.payment.heading')}
          value={paymentMode}
          onChange={(mode) => onChange({ paymentMode: mode })}
          options={paymentModes.map((mode) => ({
            value: mode,
            label: (
              <SpokenLabel spoken={t(`sales.finalize.payment.mode.${mode}.aria`)}>
                {t(`sales.finalize.payment.mode.${mode}.label`)}
              </SpokenLabel>
            ),
          }))}
        />
      )}
      <SummaryChips chips={paymentChips(checkout, words)} />
      {paymentMode === 'partial' && (
        <PartialPayment checkout={checkout} words={words} fieldError={fieldError} onChange={onChange} />
      )}
      {checkout.canAddAdditionalDebt && (
        <NumberField
          kind="money"
          labelAt="side"
          className="mt-2"
          label={t('sales.finalize.additionalDebt.label')}
          aria-label={words.withCurrency('sales.finalize.additionalDebt.aria')}
          unit={words.currency}
          placeholder="0"
          error={fieldError?.field === 'additional-debt' && fieldError.text}
          value={entries.additionalDebtText}
          onText={(additionalDebtText) => onChange({ additionalDebtText })}
        />
      )}
      {checkout.paymentAmountNow > 0 && (
        <>
          <PaymentMethodChoice
            heading={t('sales.finalize.payment.method.heading')}
            ariaKey="sales.finalize.payment.method.aria"
            words={words}
            value={entries.paymentMethod}
            onChange={(paymentMethod) => onChange({ paymentMethod })}
          />
          {entries.paymentMethod === 'transfer' && (
            <TransferRecipientField
              label={t('sales.finalize.payment.transfer.label')}
              placeholder={t('sales.finalize.payment.transfer.placeholder')}
              value={entries.transferRecipient}
              onChange={(transferRecipient) => onChange({ transferRecipient })}
            />
          )}
        </>
      )}
      {balance && <BalanceChange label={t('sales.finalize.customerDebt.label')} balance={balance} />}
    </Band>
  );
}

function PartialPayment({ checkout, words, fieldError, onChange }: PaymentPartProps) {
  const fieldRef = useFocusOnOpen();
  const { outstandingAmount, createdCustomerCredit } = checkout;
  const [restKey, rest] =
    outstandingAmount > 0
      ? (['remainingDebt', outstandingAmount] as const)
      : createdCustomerCredit > 0
        ? (['newCredit', createdCustomerCredit] as const)
        : (['noDebt', 0] as const);
  return (
    <div className="mt-2">
      <NumberField
        kind="money"
        // A checkout that is opened again with its sum shows the receipt first, not the keyboard.
        ref={checkout.entries.partialAmountText === '' ? fieldRef : undefined}
        label={words.t('sales.finalize.payment.partial.label')}
        note={words.t('sales.finalize.payment.partial.eyebrow')}
        aria-label={words.withCurrency('sales.finalize.payment.partial.aria')}
        unit={words.currency}
        placeholder="0"
        error={fieldError?.field === 'payment' && fieldError.text}
        value={checkout.entries.partialAmountText}
        onText={(partialAmountText) => onChange({ partialAmountText })}
      />
      <div role="status" aria-atomic="true" className="mt-1 *:-my-0.5">
        <AmountRow label={words.t('sales.finalize.footer.amount.now')}>
          <Money>{words.money(checkout.paymentAmountNow)}</Money>
        </AmountRow>
        <AmountRow label={words.t(`sales.finalize.payment.partial.${restKey}`)}>
          <Money tone={restKey === 'remainingDebt' ? 'debt' : 'plain'}>{words.money(rest)}</Money>
        </AmountRow>
      </div>
    </div>
  );
}

const directionTones = { up: 'debt', down: 'success', same: 'neutral' } as const;

function BalanceChange({ label, balance }: { label: string; balance: CustomerBalancePreview }) {
  return (
    <AmountRow className="mt-3" label={label}>
      <span className="sr-only">{balance.description}</span>
      <span aria-hidden="true" className="inline-flex flex-wrap items-center justify-end gap-2">
        <span className="text-small text-ink-muted">{balance.beforeLabel}</span>
        <ArrowRight className="size-4 text-ink-muted" />
        <Badge tone={directionTones[balance.direction]}>{balance.afterLabel}</Badge>
      </span>
    </AmountRow>
  );
}
