// Whose sale it is: found by three letters or a few digits, or entered on the spot.
import { UserRoundPlus } from 'lucide-react';
import { useId } from 'react';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';
import { CustomerCreateFields } from './CustomerCreateFields';
import { CustomerPickerList, type CustomerPickerListProps } from './CustomerPickerList';

/**
 * Switches one full-screen sheet between the list and the create form. The mode comes from the
 * sheet state, while saving, failure and the steps between the modes belong to the draft customer.
 * The list gets the same props passed through.
 */
export function CustomerPickerSheet(props: CustomerPickerListProps) {
  const { customer, sheets } = props;
  const t = useText(translateSalesText);
  // Ties the save button in the footer to the form in the body, which is not its ancestor.
  const formId = useId();
  const isCreating = sheets.customerSheetMode === 'create';
  // The two footer buttons have different keys, so React mounts a new one on a change of mode.
  // Without them it could reuse the element, and the tap on "new" might land on a button that has
  // just become a submit button. The failure's name is part of a text key, so a new kind of
  // failure needs its own "…Failed" text.
  return (
    <BottomSheet
      fullScreen
      title={t(`sales.customerPicker.title.${isCreating ? 'create' : 'select'}`)}
      closeDisabled={customer.isCreatingCustomer}
      onStepBack={() => {
        // A step back leads from the form to the list, but not while the customer is being saved.
        // The result is true in create mode in either case, and false in the list, where there is
        // no inner step to undo.
        if (isCreating && !customer.isCreatingCustomer) customer.cancelCreate();
        return isCreating;
      }}
      onClose={customer.closeCustomerPicker}
      footer={
        <>
          {customer.failure !== null && (
            <Alert className="basis-full">{t(`sales.customerPicker.error.${customer.failure}Failed`)}</Alert>
          )}
          {isCreating ? (
            <Button
              key="save"
              type="submit"
              form={formId}
              busy={customer.isCreatingCustomer}
              busyLabel={t('sales.customerPicker.action.saving')}
            >
              {t('sales.customerPicker.action.saveAndSelect')}
            </Button>
          ) : (
            <Button
              key="new"
              look="secondary"
              icon={<AddCustomerIcon />}
              onClick={() => customer.startCreate(sheets.customerQuery)}
            >
              {t('sales.customerPicker.action.new')}
            </Button>
          )}
        </>
      }
    >
      {isCreating ? (
        <CustomerCreateFields customer={customer} formId={formId} />
      ) : (
        <CustomerPickerList {...props} />
      )}
    </BottomSheet>
  );
}

/**
 * Hidden from screen readers, since the button's text already says what it does.
 */
function AddCustomerIcon() {
  return <UserRoundPlus aria-hidden="true" className="size-5" />;
}
