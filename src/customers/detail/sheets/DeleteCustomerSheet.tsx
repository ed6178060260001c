import { Alert } from '../../../ui/Alert';
import { ConfirmSheet } from '../../../ui/ConfirmSheet';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { customerRemovalMode, deleteCustomer } from '../../editing/delete-customer';
import type { CustomerDetailViewModel } from '../model/customer-detail-model';
import { translateSheetText } from './sheet-texts';

interface DeleteCustomerSheetProps {
  model: CustomerDetailViewModel;
  onClose: () => void;
  onDeleted: () => void;
}

export function DeleteCustomerSheet({ model, onClose, onDeleted }: DeleteCustomerSheetProps) {
  const t = useText(translateSheetText);
  const { customer, hasHistory, draftsCount } = model;
  const mode = customerRemovalMode(hasHistory) === 'soft-delete' ? 'soft' : 'hard';
  const { isPending, errorText, submit } = useSheetSubmit({
    save: () => deleteCustomer(customer.id),
    failureText: t('customers.detail.deleteError'),
    onSaved: onDeleted,
  });
  return (
    <ConfirmSheet
      title={t(`customers.sheet.delete.${mode}Action`)}
      description={t(`customers.sheet.delete.${mode}Description`)}
      confirmLabel={t(`customers.sheet.delete.${mode}Action`)}
      confirmingLabel={t(`customers.sheet.delete.${mode}Progress`)}
      isConfirming={isPending}
      error={errorText}
      onCancel={onClose}
      onConfirm={() => submit()}
    >
      <Alert tone="warning" className="mt-2">
        {t(`customers.sheet.delete.${mode}Warning`, { name: customer.name })}
      </Alert>
      {draftsCount > 0 && <p className="mt-2 text-small">{t('customers.sheet.delete.draftsDetail')}</p>}
    </ConfirmSheet>
  );
}
