import { PlusIcon } from 'lucide-react';
import { useState } from 'react';
import { formatCount } from '../../domain/format/numbers';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import { CreateSellerSheet } from './CreateSellerSheet';
import { StaffHistoryBand } from './StaffHistoryBand';
import { StaffMemberSheet } from './StaffMemberSheet';
import { StaffUserList } from './StaffUserList';
import { StoreEditSheet } from './StoreEditSheet';
import { StoresBand } from './StoresBand';
import { staffFeedbackText } from './staff-feedback';
import { activeStoresOf } from './staff-people';
import { useStaffActions } from './use-staff-actions';
import { useStaffDirectory } from './use-staff-directory';

const activeSellerForms = {
  ru: ['активный продавец', 'активных продавца', 'активных продавцов'],
  'uz-Latn': 'faol sotuvchi',
} as const;

type OpenSheet = { kind: 'create' } | { kind: 'member' | 'store'; id: string };

export function StaffDirectoryBands({ businessName }: { businessName: string }) {
  const t = useText(translateBusinessUsersText);
  const { locale } = useLocale();
  const staff = useStaffDirectory();
  const actions = useStaffActions(staff);
  const [sheet, setSheet] = useState<OpenSheet | null>(null);

  const { directory, isLoading } = staff;
  const { users = [], stores = [], auditEvents = [] } = directory ?? {};
  const sellerCount = users.filter(({ role, isActive }) => role === 'seller' && isActive).length;
  const loadError = staffFeedbackText(staff.loadError, locale);
  const member = sheet?.kind === 'member' && users.find(({ membershipId }) => membershipId === sheet.id);
  const store = sheet?.kind === 'store' && stores.find(({ id }) => id === sheet.id);

  function show(next: OpenSheet | null) {
    actions.clearError();
    setSheet(next);
    // Without the stores nobody can be given a place to work.
    if (next !== null && directory === undefined && !isLoading) void staff.load();
  }

  return (
    <>
      <Band
        divided
        title={t('mobileBusinessUsers.header.title')}
        caption={
          <>
            {businessName}
            {directory && ' · '}
            {directory && (
              <span className="whitespace-nowrap">{formatCount(sellerCount, locale, activeSellerForms)}</span>
            )}
          </>
        }
        action={
          <Button
            look="secondary"
            compact
            icon={<PlusIcon className="size-5" />}
            onClick={() => show({ kind: 'create' })}
          >
            {t('mobileBusinessUsers.header.add')}
          </Button>
        }
      >
        <StaffUserList
          users={directory?.users}
          stores={stores}
          isLoading={isLoading}
          onSelect={({ membershipId }) => show({ kind: 'member', id: membershipId })}
        />
        {/* Beside the button that repeats it, in view however long the list is. */}
        {loadError && <Alert className="m-3">{loadError}</Alert>}
        <Button look="text" className="w-full" disabled={isLoading} onClick={() => void staff.load()}>
          {t(`mobileBusinessUsers.header.${isLoading ? 'refreshing' : 'refresh'}`)}
        </Button>
      </Band>
      {stores.length > 0 && <StoresBand stores={stores} onSelect={({ id }) => show({ kind: 'store', id })} />}
      {auditEvents.length > 0 && <StaffHistoryBand events={auditEvents} users={users} />}

      {sheet?.kind === 'create' && (
        <CreateSellerSheet
          activeStores={directory && activeStoresOf(stores)}
          loadError={loadError}
          actions={actions}
          onClose={() => show(null)}
        />
      )}
      {member && (
        <StaffMemberSheet user={member} stores={stores} actions={actions} onClose={() => show(null)} />
      )}
      {store && <StoreEditSheet store={store} actions={actions} onClose={() => show(null)} />}
    </>
  );
}
