import { useRef, useState } from 'react';
import { Alert } from '../../ui/Alert';
import { FormSheet } from '../../ui/FormSheet';
import { useSheetSubmit } from '../../ui/use-sheet-submit';
import { useText } from '../../ui/use-text';
import type { CustomerListRow } from '../balances/customer-list-rows';
import { createCustomer } from '../editing/create-customer';
import { newCustomerFormName, useNewCustomer } from '../editing/new-customer-form';
import { CustomerPhotoField } from '../photos/CustomerPhotoField';
import { useNewCustomerPhotoUploader } from '../photos/use-new-customer-photo';
import { CustomerContactFields } from './CustomerContactFields';
import { translateCustomerListText } from './customer-list-texts';
import { findPossibleDuplicates } from './possible-duplicates';

interface CreateCustomerSheetProps {
  customers: readonly CustomerListRow[];
  onClose: () => void;
  onCreated: (customerId: string) => void;
}

export function CreateCustomerSheet({ customers, onClose, onCreated }: CreateCustomerSheetProps) {
  const text = useText(translateCustomerListText);
  const nameRef = useRef<HTMLInputElement>(null);
  const uploadPhoto = useNewCustomerPhotoUploader();
  const { form, change, forget } = useNewCustomer();
  const { id, ...fields } = form;
  const [photo, setPhoto] = useState<Blob | null>(null);
  const duplicates = findPossibleDuplicates(customers, fields);
  const submit = useSheetSubmit({
    failureText: text('customers.create.error'),
    onSaved: onClose,
    async save() {
      const customerId = await createCustomer(fields, id);
      forget();
      if (photo) uploadPhoto(customerId, photo);
      onCreated(customerId);
    },
  });
  return (
    <FormSheet
      title={text('customers.add')}
      description={text('customers.create.description')}
      initialFocusRef={nameRef}
      submit={submit}
      submitLabel={text(duplicates.length > 0 ? 'customers.create.addAsNew' : 'customers.create.save')}
      onClose={onClose}
      onCancel={() => {
        forget();
        onClose();
      }}
      formName={newCustomerFormName}
    >
      <CustomerContactFields
        fields={fields}
        disabled={submit.isPending}
        onChange={change}
        nameRef={nameRef}
      />
      <CustomerPhotoField photo={photo} disabled={submit.isPending} onChange={setPhoto} />
      {duplicates.length > 0 && <DuplicateWarning duplicates={duplicates} />}
    </FormSheet>
  );
}

const maxShownDuplicates = 2;

function DuplicateWarning({ duplicates }: { duplicates: readonly CustomerListRow[] }) {
  const text = useText(translateCustomerListText);
  return (
    <Alert tone="warning">
      <p className="font-semibold">{text('customers.duplicate.title')}</p>
      {duplicates.slice(0, maxShownDuplicates).map(({ id, name, shopName, phone }) => (
        <p key={id} className="wrap-anywhere">
          {[name, shopName, phone].filter(Boolean).join(' · ')}
        </p>
      ))}
      <p>{text('customers.duplicate.detail')}</p>
    </Alert>
  );
}
