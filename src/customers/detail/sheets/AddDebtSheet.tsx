import { useState } from 'react';
import type { DayKey } from '../../../domain/format/days';
import { formatMoneyAmount } from '../../../domain/format/money';
import { readNumber } from '../../../domain/format/typed-numbers';
import { AmountRow } from '../../../ui/AmountRow';
import { FormSheet } from '../../../ui/FormSheet';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { addCustomerDebt } from '../../editing/add-customer-debt';
import { AmountField, EntryDayField, NoteField } from './entry-fields';
import { translateSheetText } from './sheet-texts';

export interface DebtEntryFields {
  amountText: string;
  note: string;
  /** Null is today. */
  dayKey: DayKey | null;
}

const emptyFields: DebtEntryFields = { amountText: '', note: '', dayKey: null };

/** Outlives the sheet: what was typed and put aside is still there when it opens again. */
export function useDebtEntryFields() {
  const [fields, setFields] = useState(emptyFields);
  return {
    fields,
    change: (changes: Partial<DebtEntryFields>) => setFields((current) => ({ ...current, ...changes })),
    clear: () => setFields(emptyFields),
  };
}

interface AddDebtSheetProps {
  customerId: string;
  entry: ReturnType<typeof useDebtEntryFields>;
  onClose: () => void;
}

export function AddDebtSheet({ customerId, entry, onClose }: AddDebtSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateSheetText);
  const { amountText, note, dayKey } = entry.fields;
  const { value, error } = readNumber(amountText, 'money', locale);
  const amount = value ?? 0;
  const submit = useSheetSubmit({
    save: () => addCustomerDebt({ customerId, amount, note, dayKey }),
    failureText: t('customers.sheet.addDebt.error'),
    onSaved: () => {
      entry.clear();
      onClose();
    },
  });
  const disabled = submit.isPending;
  return (
    <FormSheet
      title={t('customers.sheet.addDebt.title')}
      description={t('customers.sheet.addDebt.description')}
      descriptionMode="visible"
      submit={submit}
      submitLabel={t('customers.sheet.addDebt.title')}
      isDisabled={amount === 0}
      onClose={onClose}
    >
      <AmountField
        label={t('customers.sheet.addDebt.amount')}
        error={error}
        value={amountText}
        disabled={disabled}
        onChange={(text) => entry.change({ amountText: text })}
      />
      <div>
        <AmountRow strong label={t('customers.sheet.addDebt.newDebt')}>
          <Money size="heading" tone="debt">
            {formatMoneyAmount(amount, locale)}
          </Money>
        </AmountRow>
        <p className="text-small text-ink-muted">{t('customers.sheet.addDebt.preview')}</p>
      </div>
      <NoteField value={note} disabled={disabled} onChange={(text) => entry.change({ note: text })} />
      <EntryDayField
        label={t('customers.sheet.addDebt.date')}
        pastDateKey="customers.sheet.addDebt.pastDate"
        value={dayKey}
        disabled={disabled}
        onChange={(day) => entry.change({ dayKey: day })}
      />
    </FormSheet>
  );
}
