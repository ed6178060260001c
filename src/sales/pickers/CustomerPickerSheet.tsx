// Whose sale it is: found by three letters or a few digits, or entered on the spot.
import { UserRoundPlus } from 'lucide-react';
import { useId } from 'react';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { translateSalesText } from '../texts/sales-texts';
import { CustomerCreateFields } from './CustomerCreateFields';
import { CustomerPickerList } from './CustomerPickerList';
import type { CustomerPickerSheetProps } from './picker-types';

export function CustomerPickerSheet(props: CustomerPickerSheetProps) {
  const { mode, query, isSaving, errorMessage, onClose, onStartCreate } = props;
  const { locale } = useLocale();
  const formId = useId();
  const isCreating = mode === 'create';
  return (
    <BottomSheet
      fullScreen
      title={translateSalesText(locale, `sales.customerPicker.title.${isCreating ? 'create' : 'select'}`)}
      closeDisabled={isSaving}
      onClose={onClose}
      footer={
        <>
          {errorMessage !== null && <Alert className="basis-full">{errorMessage}</Alert>}
          {isCreating ? (
            <Button
              key="save"
              type="submit"
              form={formId}
              busy={isSaving}
              busyLabel={translateSalesText(locale, 'sales.customerPicker.action.saving')}
            >
              {translateSalesText(locale, 'sales.customerPicker.action.saveAndSelect')}
            </Button>
          ) : (
            <Button
              key="new"
              look="secondary"
              icon={<AddCustomerIcon />}
              onClick={() => onStartCreate(query || undefined)}
            >
              {translateSalesText(locale, 'sales.customerPicker.action.new')}
            </Button>
          )}
        </>
      }
    >
      {isCreating ? <CustomerCreateFields {...props} formId={formId} /> : <CustomerPickerList {...props} />}
    </BottomSheet>
  );
}

function AddCustomerIcon() {
  return <UserRoundPlus aria-hidden="true" className="size-5" />;
}
