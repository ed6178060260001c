import { useRef } from 'react';
import type { Customer } from '../../../domain/records/customers';
import { FormSheet } from '../../../ui/FormSheet';
import { useRecordForm } from '../../../ui/use-record-form';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { customerFieldsOf } from '../../editing/customer-input';
import { updateCustomer } from '../../editing/update-customer';
import { CustomerContactFields } from '../../list/CustomerContactFields';
import { translateSheetText } from './sheet-texts';

interface EditCustomerSheetProps {
  customer: Customer;
  onClose: () => void;
}

export function EditCustomerSheet({ customer, onClose }: EditCustomerSheetProps) {
  const t = useText(translateSheetText);
  const nameRef = useRef<HTMLInputElement>(null);
  const { fields, opened, change } = useRecordForm(() => customerFieldsOf(customer));
  const submit = useSheetSubmit({
    save: () => updateCustomer(customer.id, { ...fields, opened }),
    failureText: t('customers.detail.saveError'),
    onSaved: onClose,
  });
  return (
    <FormSheet
      title={t('customers.sheet.edit.title')}
      description={t('customers.sheet.edit.description')}
      initialFocusRef={nameRef}
      submit={submit}
      submitLabel={t('customers.sheet.edit.save')}
      onClose={onClose}
    >
      <CustomerContactFields
        nameRef={nameRef}
        fields={fields}
        disabled={submit.isPending}
        onChange={change}
      />
    </FormSheet>
  );
}
