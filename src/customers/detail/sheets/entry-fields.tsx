// The fields that the forms over a customer's money share.

import type { ReactNode } from 'react';
import { formatDayKey } from '../../../domain/format/dates';
import { type DayKey, toDayKey } from '../../../domain/format/days';
import { textLengthLimits } from '../../../domain/records/limits';
import { type PaymentMethod, paymentMethodSchema } from '../../../domain/records/payments';
import { translateUiText } from '../../../domain/text/labels';
import { Button } from '../../../ui/Button';
import { Choice } from '../../../ui/Choice';
import { DateInputField } from '../../../ui/DateInputField';
import { TextAreaField } from '../../../ui/Field';
import { useLocale } from '../../../ui/LocaleProvider';
import { NumberField } from '../../../ui/NumberField';
import { fieldLabelStyle } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { type SheetTextKey, translateSheetText } from './sheet-texts';

interface PaymentMethodFieldProps {
  label: string;
  value: PaymentMethod;
  disabled: boolean;
  onChange: (method: PaymentMethod) => void;
}

/** Says how money changes hands in fixed words, whatever names the business has given its accounts. */
export function PaymentMethodField({ label, ...choice }: PaymentMethodFieldProps) {
  const { locale } = useLocale();
  return (
    <div>
      <div className={`${fieldLabelStyle} mb-2`}>{label}</div>
      <Choice
        {...choice}
        look="chips"
        label={label}
        options={paymentMethodSchema.options.map((method) => ({
          value: method,
          label: translateUiText(locale, `uiText.paymentMethod.${method}`),
        }))}
      />
    </div>
  );
}

interface EntryFieldProps<Value> {
  value: Value;
  disabled: boolean;
  onChange: (value: Value) => void;
}

interface AmountFieldProps extends EntryFieldProps<string> {
  label: string;
  error?: ReactNode;
}

export function AmountField({ value, onChange, ...field }: AmountFieldProps) {
  return <NumberField {...field} kind="money" placeholder="0" value={value} onText={onChange} />;
}

export function NoteField({ value, disabled, onChange }: EntryFieldProps<string>) {
  const t = useText(translateSheetText);
  return (
    <TextAreaField
      rows={2}
      label={t('customers.sheet.note')}
      placeholder={t('customers.sheet.optional')}
      maxLength={textLengthLimits.text}
      value={value}
      disabled={disabled}
      onText={onChange}
    />
  );
}

interface EntryDayFieldProps extends EntryFieldProps<DayKey | null> {
  label: string;
  /** Warns that the entry goes to an earlier day. */
  pastDateKey: SheetTextKey;
}

/** Today is null: a sheet may stay open over midnight, so the moment of writing tells the day. */
export function EntryDayField({ label, value, disabled, pastDateKey, onChange }: EntryDayFieldProps) {
  const { locale } = useLocale();
  const t = useText(translateSheetText);
  const today = toDayKey(Date.now());
  return (
    <div>
      <DateInputField
        label={label}
        value={value ?? today}
        max={today}
        disabled={disabled}
        onChange={(day) => day && onChange(day === today ? null : day)}
      />
      {value !== null && (
        <div className="flex flex-wrap items-center justify-between gap-x-3">
          <p role="status" className="flex-[1_1_12rem] text-small text-warning">
            {t(pastDateKey, { date: formatDayKey(value, locale) })}
          </p>
          <Button look="text" disabled={disabled} onClick={() => onChange(null)}>
            {t('customers.sheet.today')}
          </Button>
        </div>
      )}
    </div>
  );
}
