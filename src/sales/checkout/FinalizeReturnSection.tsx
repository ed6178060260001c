import { Band } from '../../ui/Band';
import { Choice } from '../../ui/Choice';
import type { CheckoutEntries } from '../drafts/draft-memory';
import {
  HelpHeading,
  PaymentMethodChoice,
  SpokenLabel,
  SummaryChips,
  TransferRecipientField,
} from './CheckoutFields';
import { offsetOption, returnChips } from './finalize-sheet-sections';
import type { ReturnCheckout } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

interface ReturnPartProps {
  checkout: ReturnCheckout;
  words: CheckoutWords;
  onChange: (entries: Partial<CheckoutEntries>) => void;
}

export function FinalizeReturnSection({ checkout, words, onChange }: ReturnPartProps) {
  const { draft, entries, canKeepCustomerCredit } = checkout;
  const { t } = words;
  const offset = offsetOption(checkout);
  const optionLabel = (option: 'cash' | typeof offset.kind) => (
    <SpokenLabel spoken={t(`sales.finalize.return.option.${option}.aria`)}>
      {t(`sales.finalize.return.option.${option}.label`)}
    </SpokenLabel>
  );
  return (
    <Band aria-label={t('sales.finalize.return.heading')} className="px-4 pt-2 pb-4">
      <HelpHeading
        heading={t('sales.finalize.return.heading')}
        helpLabel={t('sales.finalize.return.help.aria')}
      >
        {t(`sales.finalize.return.help.${canKeepCustomerCredit ? 'descriptionWithCredit' : 'description'}`)}
      </HelpHeading>
      <Choice
        label={t('sales.finalize.return.heading')}
        value={entries.returnResolution}
        onChange={(returnResolution) => onChange({ returnResolution })}
        options={[
          { value: 'cash', label: optionLabel('cash') },
          { value: 'debt-offset', label: optionLabel(offset.kind), disabled: offset.disabled },
        ]}
      />
      <SummaryChips chips={returnChips(checkout, words)} />
      {entries.returnResolution === 'cash' ? (
        <Refund checkout={checkout} words={words} onChange={onChange} />
      ) : (
        draft.selectedCustomer && (
          <p className="mt-3 text-small text-ink-muted">
            {checkout.customerCreditAmount > 0
              ? words.withAmount('sales.finalize.return.credit.detail', checkout.customerCreditAmount)
              : t('sales.finalize.return.debtOffset.detail')}
          </p>
        )
      )}
    </Band>
  );
}

function Refund({ checkout: { entries }, words, onChange }: ReturnPartProps) {
  return (
    <>
      <PaymentMethodChoice
        heading={words.t('sales.finalize.return.method.heading')}
        ariaKey="sales.finalize.return.method.aria"
        words={words}
        value={entries.refundMethod}
        onChange={(refundMethod) => onChange({ refundMethod })}
      />
      {entries.refundMethod === 'transfer' && (
        <TransferRecipientField
          label={words.t('sales.finalize.return.transfer.label')}
          placeholder={words.t('sales.finalize.return.transfer.placeholder')}
          value={entries.transferRecipient}
          onChange={(transferRecipient) => onChange({ transferRecipient })}
        />
      )}
    </>
  );
}
