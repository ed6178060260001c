import { useId, useState } from 'react';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useFocusOnOpen } from '../../ui/use-focus-on-open';
import { useSheetSubmit } from '../../ui/use-sheet-submit';
import { useText } from '../../ui/use-text';
import type { CustomerListRow } from '../balances/customer-list-rows';
import { createCustomer } from '../editing/create-customer';
import { CustomerPhotoField } from '../photos/CustomerPhotoField';
import { useNewCustomerPhotoUploader } from '../photos/use-new-customer-photo';
import { CustomerContactFields } from './CustomerContactFields';
import { translateCustomerListText } from './customer-list-texts';
import { type CustomerContact, findPossibleDuplicates } from './possible-duplicates';

interface CreateCustomerSheetProps {
  customers: readonly CustomerListRow[];
  onClose: () => void;
  onCreated: (customerId: string) => void;
}

export function CreateCustomerSheet({ customers, onClose, onCreated }: CreateCustomerSheetProps) {
  const text = useText(translateCustomerListText);
  const formId = useId();
  const nameRef = useFocusOnOpen();
  const uploadPhoto = useNewCustomerPhotoUploader();
  const [fields, setFields] = useState<CustomerContact>({ name: '', shopName: '', phone: '' });
  const [photo, setPhoto] = useState<Blob | null>(null);
  const duplicates = findPossibleDuplicates(customers, fields);
  const { isPending, errorText, submit } = useSheetSubmit({
    failureText: text('customers.create.error'),
    onSaved: onClose,
    async save() {
      const customerId = await createCustomer(fields);
      if (photo) uploadPhoto(customerId, photo);
      onCreated(customerId);
    },
  });
  return (
    <BottomSheet
      title={text('customers.add')}
      description={text('customers.create.description')}
      closeDisabled={isPending}
      onClose={onClose}
      footer={
        <>
          {errorText && <Alert className="basis-full">{errorText}</Alert>}
          <Button look="ghost" disabled={isPending} onClick={onClose}>
            {text('customers.sheet.cancel')}
          </Button>
          <Button type="submit" form={formId} busy={isPending} busyLabel={text('customers.create.saving')}>
            {text(duplicates.length > 0 ? 'customers.create.addAsNew' : 'customers.create.save')}
          </Button>
        </>
      }
    >
      <form id={formId} onSubmit={submit} className="grid gap-3 pt-1">
        <CustomerContactFields
          fields={fields}
          disabled={isPending}
          onChange={(changes) => setFields((current) => ({ ...current, ...changes }))}
          nameRef={nameRef}
        />
        <CustomerPhotoField photo={photo} disabled={isPending} onChange={setPhoto} />
        {duplicates.length > 0 && <DuplicateWarning duplicates={duplicates} />}
      </form>
    </BottomSheet>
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
