import type { LocationAccess, VisibilityIdentity } from '../../domain/records/sync';

/**
 * Whether the member may see less than before, so that his unsent commands can rest on records that are no
 * longer his. What he gains makes none of them wrong.
 */
export function hasLostVisibility(before: VisibilityIdentity, after: VisibilityIdentity): boolean {
  return (
    !isSameMember(before, after) ||
    assignedStoreOf(before) !== assignedStoreOf(after) ||
    before.activeStoreIds.some((id) => !after.activeStoreIds.includes(id)) ||
    before.locationAccess.some((access) => !isStillGranted(access, after.locationAccess))
  );
}

function isSameMember(before: VisibilityIdentity, after: VisibilityIdentity): boolean {
  return (
    before.role === after.role &&
    before.userId === after.userId &&
    before.businessId === after.businessId &&
    before.membershipId === after.membershipId
  );
}

function assignedStoreOf(identity: VisibilityIdentity): string | null {
  return identity.role === 'seller' ? identity.assignedStoreId : null;
}

function isStillGranted(before: LocationAccess, granted: readonly LocationAccess[]): boolean {
  const after = granted.find(({ locationId }) => locationId === before.locationId);
  return (
    (!before.canViewStock || after?.canViewStock === true) &&
    (!before.canTransferFrom || after?.canTransferFrom === true) &&
    (!before.canReceiveInto || after?.canReceiveInto === true)
  );
}
