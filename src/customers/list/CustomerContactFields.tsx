import type { Ref } from 'react';
import { customerTextLimits } from '../../domain/records/limits';
import { Field } from '../../ui/Field';
import { useText } from '../../ui/use-text';
import type { CustomerFields } from '../editing/customer-input';
import { translateCustomerListText } from './customer-list-texts';

export interface CustomerContactFieldsProps {
  fields: CustomerFields;
  disabled: boolean;
  onChange: (changes: Partial<CustomerFields>) => void;
  nameRef?: Ref<HTMLInputElement>;
}

/** Who a customer is: the fields of every form in which he is written down. */
export function CustomerContactFields({ fields, disabled, onChange, nameRef }: CustomerContactFieldsProps) {
  const text = useText(translateCustomerListText);
  return (
    <>
      <Field
        ref={nameRef}
        required
        label={text('customers.field.name')}
        value={fields.name}
        maxLength={customerTextLimits.name}
        onText={(name) => onChange({ name })}
        autoComplete="name"
        disabled={disabled}
      />
      <Field
        label={text('customers.field.shopName')}
        value={fields.shopName}
        maxLength={customerTextLimits.shopName}
        onText={(shopName) => onChange({ shopName })}
        autoComplete="organization"
        disabled={disabled}
      />
      <Field
        type="tel"
        label={text('customers.field.phone')}
        value={fields.phone}
        maxLength={customerTextLimits.phone}
        onText={(phone) => onChange({ phone })}
        autoComplete="tel"
        disabled={disabled}
      />
    </>
  );
}
