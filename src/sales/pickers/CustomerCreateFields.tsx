import type { FormEvent } from 'react';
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
    event.preventDefault();
    void customer.createCustomerFromPicker();
  }
  const textField = (name: 'name' | 'phone' | 'shopName', maxLength: number) => ({
    value: createForm[name],
    maxLength,
    onText: (text: string) => changeCreateForm({ ...createForm, [name]: text }),
    autoComplete: 'off',
  });

  return (
    <form id={formId} onSubmit={submit} className="grid gap-3 pt-1">
      <Field
        ref={nameRef}
        required
        label={translateSalesText(locale, 'sales.customerPicker.field.name')}
        enterKeyHint="next"
        {...textField('name', customerTextLimits.name)}
      />
      <Field
        type="tel"
        label={translateSalesText(locale, 'sales.customerPicker.field.phone')}
        {...textField('phone', customerTextLimits.phone)}
      />
      <Field
        label={translateSalesText(locale, 'sales.customerPicker.field.shop')}
        {...textField('shopName', customerTextLimits.shopName)}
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
