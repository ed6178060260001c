/*
 * Offers the active stores as choices for a seller and warns when there are none.
 */
import type { StaffStoreSummary } from '../../domain/records/staff';
import { Alert } from '../../ui/Alert';
import { SelectField } from '../../ui/SelectField';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';

interface SellerStoreFieldProps {
  /** Undefined until they have been read. */
  activeStores: readonly StaffStoreSummary[] | undefined;
  /**
   * May name a store that isn't in the list; the picker then gets null and shows its placeholder.
   */
  value: string | null;
  disabled: boolean;
  onChange: (storeId: string) => void;
}

/** Where a seller is going to work; without an active store nobody can. */
export function SellerStoreField({ activeStores, value, disabled, onChange }: SellerStoreFieldProps) {
  const t = useText(translateBusinessUsersText);
  // Unread and empty lists both disable the picker, but the warning below tests activeStores
  // itself, so it doesn't appear while the stores are still unread.
  const stores = activeStores ?? [];
  return (
    <>
      <SelectField
        required
        label={t('mobileBusinessUsers.create.store')}
        placeholder={t('mobileBusinessUsers.create.chooseStore')}
        options={stores.map(({ id, name }) => ({ value: id, label: name }))}
        value={stores.some(({ id }) => id === value) ? value : null}
        disabled={disabled || stores.length === 0}
        onChange={onChange}
      />
      {activeStores?.length === 0 && (
        <Alert tone="warning">{t('mobileBusinessUsers.create.noActiveStore')}</Alert>
      )}
    </>
  );
}
