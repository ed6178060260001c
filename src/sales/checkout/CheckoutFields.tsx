// The fields of the checkout: amounts, payment methods, who a transfer goes to, and the help beside a heading.

import { type ReactNode, useId, useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import { type PaymentMethod, paymentMethodSchema } from '../../domain/records/payments';
import { labelForPaymentMethod } from '../../domain/text/labels';
import { Badge } from '../../ui/Badge';
import { Choice } from '../../ui/Choice';
import { Field } from '../../ui/Field';
import { IconButton } from '../../ui/IconButton';
import { InfoIcon } from '../../ui/icons';
import type { SummaryChip } from './finalize-sheet-sections';
import type { CheckoutWords } from './finalize-sheet-words';

export function TransferRecipientField({
  label,
  placeholder,
  value,
  onChange,
}: {
  label: string;
  placeholder: string;
  value: string;
  onChange: (text: string) => void;
}) {
  return (
    <Field
      className="mt-3"
      label={label}
      placeholder={placeholder}
      autoComplete="off"
      enterKeyHint="done"
      maxLength={textLengthLimits.text}
      value={value}
      onText={onChange}
    />
  );
}

export function PaymentMethodChoice({
  heading,
  ariaKey,
  words,
  value,
  onChange,
}: {
  heading: string;
  ariaKey: 'sales.finalize.payment.method.aria' | 'sales.finalize.return.method.aria';
  words: CheckoutWords;
  value: PaymentMethod;
  onChange: (method: PaymentMethod) => void;
}) {
  return (
    <>
      <h4 className="mt-3 mb-2 text-heading">{heading}</h4>
      <Choice
        look="chips"
        className="*:px-2.5"
        label={heading}
        value={value}
        onChange={onChange}
        options={paymentMethodSchema.options.map((method) => {
          const label = labelForPaymentMethod(method, null, words.locale);
          return {
            value: method,
            label: <SpokenLabel spoken={words.t(ariaKey, { method: label })}>{label}</SpokenLabel>,
          };
        })}
      />
    </>
  );
}

/** A short label for the eye and a full one for a screen reader. */
export function SpokenLabel({ spoken, children }: { spoken: string; children: ReactNode }) {
  return (
    <span>
      <span className="sr-only">{spoken}</span>
      <span aria-hidden="true">{children}</span>
    </span>
  );
}

export function SummaryChips({ chips }: { chips: readonly SummaryChip[] }) {
  if (chips.length === 0) return null;
  return (
    <div className="mt-2 flex flex-wrap gap-2">
      {chips.map(({ text, tone }) => (
        <Badge key={text} tone={tone}>
          {text}
        </Badge>
      ))}
    </div>
  );
}

/** A heading with a button that shows a short explanation under it. */
export function HelpHeading({
  heading,
  helpLabel,
  note,
  children,
}: {
  heading: string;
  helpLabel: string;
  note?: ReactNode;
  children: ReactNode;
}) {
  const [isOpen, setOpen] = useState(false);
  const helpId = useId();
  return (
    <>
      <div className="mb-2 flex flex-wrap items-center justify-between gap-x-3">
        <div className="flex min-w-0 items-center">
          <h3 className="min-w-0 text-heading">{heading}</h3>
          <IconButton
            label={helpLabel}
            aria-expanded={isOpen}
            aria-controls={helpId}
            onClick={() => setOpen(!isOpen)}
            className="-my-2.5 text-ink-muted"
          >
            <InfoIcon className="size-5" />
          </IconButton>
        </div>
        {note && <div className="ml-auto text-right text-small text-ink-muted">{note}</div>}
      </div>
      <div id={helpId}>{isOpen && <p className="mb-2 text-small text-ink-muted">{children}</p>}</div>
    </>
  );
}
