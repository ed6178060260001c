import type { UserRole } from '../../domain/records/app-settings';
import type { Sale } from '../../domain/records/sales';
import type { SessionUser } from '../../domain/records/session';
import type { BusinessStaffProfile } from '../../domain/records/staff';
import type { UiLocale } from '../../domain/text/translate';
import { translateSaleRecordText } from './sale-record-texts';

export type FinalizerFields = Pick<
  Sale,
  'finalizedByUserId' | 'finalizedByMembershipId' | 'finalizedByUsername' | 'finalizedByRole'
>;

export interface StaffNameDirectory {
  byMembershipId: ReadonlyMap<string, string>;
  byUserId: ReadonlyMap<string, string>;
}

interface StaffIdentity {
  membershipId?: string | null;
  userId?: string | null;
  username?: string | null;
  role?: UserRole | null;
}

// Stored with the sale, so they are Russian whatever the interface speaks.
const roleNames = { owner: 'Владелец', seller: 'Продавец' } as const;
const usernameMaxLength = 80;

/** Without a signed-in user, as in the demo, the owner holds the phone. */
export function finalizerFieldsOf(
  user: Pick<SessionUser, 'id' | 'membershipId' | 'username' | 'role'> | null,
): FinalizerFields {
  if (user === null) return localOwnerFinalizerFields();
  return {
    finalizedByUserId: user.id,
    finalizedByMembershipId: user.membershipId ?? null,
    finalizedByUsername: user.username,
    finalizedByRole: user.role,
  };
}

export function localOwnerFinalizerFields(): FinalizerFields {
  return {
    finalizedByUserId: null,
    finalizedByMembershipId: null,
    finalizedByUsername: roleNames.owner,
    finalizedByRole: 'owner',
  };
}

/** Names that the server made up say nothing to a person. */
export function isPlaceholderUsername(username: string | null | undefined): boolean {
  const name = username?.trim() ?? '';
  return name === '' || /^(owner|seller)$/i.test(name) || /(^|-)(owner|seller)-[0-9a-f]{6,}$/i.test(name);
}

export function staffFallbackName({ username, role }: Pick<StaffIdentity, 'username' | 'role'>): string {
  return isPlaceholderUsername(username)
    ? roleNames[role === 'owner' ? 'owner' : 'seller']
    : (username ?? '').trim().slice(0, usernameMaxLength);
}

export function resolveStaffName(
  { membershipId, userId, username, role }: StaffIdentity,
  directory?: StaffNameDirectory | null,
): string | null {
  const known = directoryNameOf({ membershipId, userId }, directory);
  if (known) return known;
  if (!isPlaceholderUsername(username)) return (username ?? '').trim();
  return role ? roleNames[role] : null;
}

function directoryNameOf(
  { membershipId, userId }: Pick<StaffIdentity, 'membershipId' | 'userId'>,
  directory: StaffNameDirectory | null | undefined,
): string | undefined {
  return (
    directory?.byMembershipId.get(membershipId ?? '')?.trim() || directory?.byUserId.get(userId ?? '')?.trim()
  );
}

export function buildStaffNameDirectory(profiles: readonly BusinessStaffProfile[]): StaffNameDirectory {
  return {
    byMembershipId: new Map(profiles.map((profile) => [profile.membershipId, profile.displayName])),
    byUserId: new Map(profiles.map((profile) => [profile.userId, profile.displayName])),
  };
}

export function formatFinalizedBy(
  sale: FinalizerFields | null | undefined,
  directory: StaffNameDirectory | null | undefined,
  locale: UiLocale = 'ru',
): string {
  const text = (key: FinalizerTextKey, parameters?: { name: string; role: string }) =>
    translateSaleRecordText(locale, `sales.history.finalizer.${key}`, parameters);
  if (!sale?.finalizedByUsername) return text('unknown');
  const { finalizedByUserId: userId, finalizedByMembershipId: membershipId } = sale;
  const { finalizedByUsername: username, finalizedByRole: role } = sale;
  if (userId === null && role === 'owner') return text('localOwner');

  const name = resolveStaffName({ membershipId, userId, username, role }, directory);
  if (name === null) return text('staff');
  const isPlaceholder = isPlaceholderUsername(username);
  if (!role) {
    if (isPlaceholder && name === roleNames.owner) return text('role.ownerStandalone');
    if (isPlaceholder && name === roleNames.seller) return text('role.sellerStandalone');
    return name;
  }

  const known = directoryNameOf({ membershipId, userId }, directory);
  const saysNothing = !known || known === staffFallbackName({ username, role });
  if (isPlaceholder && saysNothing) {
    return text(role === 'owner' ? 'role.ownerStandalone' : 'role.sellerStandalone');
  }
  if (name === roleNames.owner || name === roleNames.seller) return name;
  return text('withRole', { name, role: text(role === 'owner' ? 'role.owner' : 'role.seller') });
}

type FinalizerTextKey =
  | 'unknown'
  | 'localOwner'
  | 'staff'
  | 'withRole'
  | 'role.owner'
  | 'role.seller'
  | 'role.ownerStandalone'
  | 'role.sellerStandalone';
