/*
 * Draws the form for entering a new customer from within the picker. The values live in the draft
 * customer's createForm, so each keystroke goes out through changeCreateForm and comes back as a
 * prop. Submitting calls createCustomerFromPicker, and the way back to the list calls
 * cancelCreate. The form has no submit button of its own: it is sent by a button elsewhere that
 * refers to formId.
 */
import type { FormEvent } from 'react';
import type { CustomerFields } from '../../customers/editing/customer-input';
import { CustomerPhotoField } from '../../customers/photos/CustomerPhotoField';
import { customerTextLimits } from '../../domain/records/limits';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
import { useLocale } from '../../ui/LocaleProvider';
import { useFocusOnOpen } from '../../ui/use-focus-on-open';
import { translateSalesText } from '../texts/sales-texts';
import type { DraftCustomer } from './use-draft-customer';

export function CustomerCreateFields({ customer, formId }: { customer: DraftCustomer; formId: string }) {
  const { createForm, changeCreateForm, isCreatingCustomer } = customer;
  const { locale } = useLocale();
  const nameRef = useFocusOnOpen();

  function submit(event: FormEvent) {
    // Otherwise the browser would send the form itself and load the page anew, and the sale screen
    // would be lost.
    event.preventDefault();
    void customer.createCustomerFromPicker();
  }
  // Gives the three text fields the same wiring: value, length limit and change handler all follow
  // from one key, so a field can't show one value and write another.
  const textField = (name: keyof CustomerFields) => ({
    value: createForm[name],
    maxLength: customerTextLimits[name],
    // Replaces the whole form object, so the other fields and the photo must be carried over by
    // the spread.
    onText: (text: string) => changeCreateForm({ ...createForm, [name]: text }),
    autoComplete: 'off',
  });

  // The photo and the way back are locked while the customer is being stored, so the form can't be
  // left halfway through.
  return (
    <form id={formId} onSubmit={submit} className="grid gap-3 pt-1">
      <Field
        ref={nameRef}
        required
        label={translateSalesText(locale, 'sales.customerPicker.field.name')}
        {...textField('name')}
      />
      <Field
        type="tel"
        label={translateSalesText(locale, 'sales.customerPicker.field.phone')}
        {...textField('phone')}
      />
      <Field
        label={translateSalesText(locale, 'sales.customerPicker.field.shop')}
        {...textField('shopName')}
      />
      <CustomerPhotoField
        photo={createForm.photo}
        disabled={isCreatingCustomer}
        onChange={(photo) => changeCreateForm({ ...createForm, photo })}
      />
      <Button
        look="ghost"
        disabled={isCreatingCustomer}
        onClick={customer.cancelCreate}
        className="justify-self-start"
      >
        {translateSalesText(locale, 'sales.customerPicker.action.back')}
      </Button>
    </form>
  );
}
