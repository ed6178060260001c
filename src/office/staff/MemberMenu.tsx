/*
 * Shows one staff member with his details, a store picker for sellers, and the actions open to
 * him. Moving and deactivating start right here through the staff actions, while renaming,
 * resetting the password and reactivating only tell the parent which form to open. The same
 * actions object reports back what is running and what failed, which locks the controls and fills
 * the alert. Role and active state decide the rows: an owner can only be renamed, and a seller can
 * be either disabled or enabled.
 */
import type { StaffStoreSummary, StaffUser } from '../../domain/records/staff';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { ButtonRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { SelectField } from '../../ui/SelectField';
import { Spinner } from '../../ui/Spinner';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import { StaffAvatar } from './StaffAvatar';
import { formatStaffTimestamp } from './staff-people';
import type { StaffActions } from './use-staff-actions';

/**
 * Names the steps that need a form of their own. Moving and deactivating are absent because they
 * run straight from the menu.
 */
export type MemberForm = 'rename' | 'reset-password' | 'reactivate';

interface MemberMenuProps {
  user: StaffUser;
  activeStores: readonly StaffStoreSummary[];
  actions: StaffActions;
  onOpen: (form: MemberForm) => void;
}

/**
 * Stands in for a missing store, as the picker's options carry string values. Picking it doesn't
 * take a seller off his store: moveTo ignores it.
 */
const noStore = 'none';

/** Who this is, where he sells, and what can be done about it. */
export function MemberMenu({ user, activeStores, actions, onOpen }: MemberMenuProps) {
  const t = useText(translateBusinessUsersText);
  const { locale } = useLocale();
  const { busyAction, errorText } = actions;
  const isSeller = user.role === 'seller';
  // One running action locks every control here, not just its own row, so a second one can't be
  // started from the menu meanwhile.
  const isBusy = busyAction !== null;
  // Looks among active stores only. A seller whose assigned store isn't in that list is therefore
  // shown as unassigned, although the assignment is still on his record.
  const assigned = activeStores.find(({ id }) => id === user.activeStoreAssignment?.storeId);

  function moveTo(storeId: string) {
    // Compares with the assignment on the record, not with what the picker shows. For a seller in
    // store A, choosing A or the unassigned entry does nothing, and choosing B starts a move.
    if (storeId !== noStore && storeId !== user.activeStoreAssignment?.storeId) {
      // The picker doesn't wait for the move; its progress and errors come back through busyAction
      // and errorText on a later render.
      void actions.move(user, storeId);
    }
  }

  return (
    <>
      <Band padded>
        <div className="flex items-center gap-3">
          <StaffAvatar large user={user} />
          <div className="min-w-0 wrap-anywhere">
            <div className="font-semibold">{user.displayName}</div>
            <div className="text-small text-ink-muted">
              {t(`mobileBusinessUsers.list.role.${user.role}`)} ·{' '}
              {t(`mobileBusinessUsers.list.status.${user.isActive ? 'active' : 'disabled'}`)}
            </div>
          </div>
        </div>
        <dl className="mt-3 grid gap-2">
          <Detail label={t('mobileBusinessUsers.member.loginEmail')}>
            {user.email ?? t('mobileBusinessUsers.list.emailUnlinked')}
          </Detail>
          <Detail label={t('mobileBusinessUsers.member.created')}>
            {formatStaffTimestamp(user.createdAt, locale)}
          </Detail>
        </dl>
        {isSeller ? (
          <SelectField
            className="mt-3"
            label={t('mobileBusinessUsers.member.store')}
            options={[
              { value: noStore, label: t('mobileBusinessUsers.list.unassigned') },
              ...activeStores.map(({ id, name }) => ({ value: id, label: name })),
            ]}
            value={assigned?.id ?? noStore}
            disabled={!user.isActive || isBusy}
            onChange={moveTo}
          />
        ) : (
          <p className="mt-3 text-small text-pretty text-ink-muted">
            {t('mobileBusinessUsers.list.ownerRestriction')}
          </p>
        )}
        {errorText && <Alert className="mt-3">{errorText}</Alert>}
      </Band>
      <Band divided>
        <StaffMemberActionRow
          label={t('mobileBusinessUsers.list.changeName')}
          caption={t('mobileBusinessUsers.rename.contextTitle')}
          disabled={isBusy}
          onClick={() => onOpen('rename')}
        />
        {isSeller && (
          <StaffMemberActionRow
            label={t('mobileBusinessUsers.list.reset')}
            caption={t('mobileBusinessUsers.member.resetCaption')}
            disabled={isBusy}
            onClick={() => onOpen('reset-password')}
          />
        )}
        {isSeller && user.isActive && (
          <StaffMemberActionRow
            label={t(`mobileBusinessUsers.list.${busyAction === 'deactivate' ? 'disabling' : 'disable'}`)}
            caption={t('mobileBusinessUsers.member.disableCaption')}
            tone="danger"
            busy={busyAction === 'deactivate'}
            disabled={isBusy}
            onClick={() => void actions.deactivate(user)}
          />
        )}
        {isSeller && !user.isActive && (
          <StaffMemberActionRow
            label={t('mobileBusinessUsers.list.enable')}
            caption={t('mobileBusinessUsers.member.enableCaption')}
            tone="success"
            disabled={isBusy}
            onClick={() => onOpen('reactivate')}
          />
        )}
      </Band>
    </>
  );
}

/**
 * Takes children as a plain string, so a caller has to settle missing values first, as the email
 * row does with its «unlinked» text.
 */
function Detail({ label, children }: { label: string; children: string }) {
  return (
    <div>
      <dt className="text-small text-ink-muted">{label}</dt>
      <dd className="wrap-anywhere">{children}</dd>
    </div>
  );
}

/**
 * The keys are also the allowed values of the tone prop, so a new tone is added here and nowhere
 * else.
 */
const tones = { plain: '', danger: 'text-danger', success: 'text-success' };

interface StaffMemberActionRowProps {
  label: string;
  caption: string;
  tone?: keyof typeof tones;
  disabled: boolean;
  /**
   * Only adds the spinner. It doesn't block clicks, so a busy row must be passed as disabled too;
   * the deactivate row is, since its own action makes isBusy true.
   */
  busy?: boolean;
  onClick: () => void;
}

function StaffMemberActionRow({
  label,
  caption,
  tone = 'plain',
  disabled,
  busy = false,
  onClick,
}: StaffMemberActionRowProps) {
  // A disabled row drops both its tone and the muted caption colour, leaving the colours to
  // ButtonRow; otherwise a red or green label would still look ready to press.
  return (
    <ButtonRow disabled={disabled} onClick={onClick}>
      <span className={`flex items-center gap-2 font-medium ${disabled ? '' : tones[tone]}`}>
        {busy && <Spinner />}
        {label}
      </span>
      <span className={disabled ? 'block text-small' : 'block text-small text-ink-muted'}>{caption}</span>
    </ButtonRow>
  );
}
