import { generateUuid } from '../../src/domain/records/ids';
import type { StaffAuditAction, StaffAuditEvent } from '../../src/domain/records/staff';
import { assignStore, type Business, listOf, type Member, writeRow } from './business';
import { type Call, HttpError } from './calls';

/** People and stores, which the owner changes directly. */
export const staffRoutes: Record<string, (call: Call) => unknown> = {
  'GET /api/business/staff-profiles': ({ business }) => ({
    businessId: business.id,
    profiles: business.members.map(({ membershipId, userId, displayName }) => ({
      membershipId,
      userId,
      displayName,
      updatedAt: 1,
    })),
  }),
  'GET /api/business/users': ({ business }) => ({
    users: business.members.map(toStaffUser),
    stores: listOf(business, 'stores').map(({ businessId: _own, sortOrder: _order, ...store }) => ({
      ...store,
      activeSellerCount: business.members.filter((row) => row.isActive && row.storeId === store.id).length,
    })),
    auditEvents: historyOf(business).toReversed(),
  }),
  'POST /api/business/users': (call) => {
    const { business, body } = call;
    const email = String(body.email);
    if (business.members.some((member) => member.email.toLowerCase() === email.toLowerCase())) {
      throw new HttpError(409, 'Этот email уже занят.');
    }
    const created: Member = {
      userId: generateUuid(),
      membershipId: generateUuid(),
      username: email.split('@')[0] ?? email,
      displayName: String(body.displayName),
      email,
      password: String(body.password),
      role: 'seller',
      storeId: null,
      isActive: true,
      passwordChangeRequired: true,
    };
    business.members.push(created);
    assignStore(business, created, String(body.storeId), Date.now());
    note(call, 'seller-created', created);
    return { user: toStaffUser(created) };
  },
  'PATCH /api/business/users/*/display-name': (call) => {
    const seller = memberOf(call);
    seller.displayName = String(call.body.displayName);
    note(call, 'staff-display-name-updated', seller);
    const { membershipId, userId, displayName } = seller;
    return { profile: { membershipId, userId, displayName, updatedAt: Date.now() } };
  },
  'POST /api/business/users/*/move-store': (call) => {
    assignStore(call.business, memberOf(call), String(call.body.storeId), Date.now());
    note(call, 'seller-store-moved', memberOf(call));
  },
  'POST /api/business/users/*/deactivate': (call) => {
    memberOf(call).isActive = false;
    note(call, 'seller-deactivated', memberOf(call));
  },
  'POST /api/business/users/*/reactivate': (call) => {
    memberOf(call).isActive = true;
    assignStore(call.business, memberOf(call), String(call.body.storeId), Date.now());
    note(call, 'seller-reactivated', memberOf(call));
  },
  'POST /api/business/users/*/reset-password': (call) => {
    Object.assign(memberOf(call), { password: String(call.body.password), passwordChangeRequired: true });
    note(call, 'seller-password-reset', memberOf(call));
  },
  'PATCH /api/business/stores/*': ({ business, path, body }) => {
    const store = listOf(business, 'stores').find(({ id }) => id === path[3]);
    if (!store) throw new HttpError(404, 'Магазин не найден.');
    const { name, color } = body;
    writeRow(business, 'stores', { ...store, name, color, updatedAt: Date.now() }, Date.now());
  },
};

const histories = new WeakMap<Business, StaffAuditEvent[]>();

function historyOf(business: Business): StaffAuditEvent[] {
  const history = histories.get(business) ?? [];
  histories.set(business, history);
  return history;
}

function note({ business, session }: Call, action: StaffAuditAction, target: Member): void {
  historyOf(business).push({
    id: generateUuid(),
    actorUserId: session.member.userId,
    actorMembershipId: session.member.membershipId,
    targetUserId: target.userId,
    targetMembershipId: target.membershipId,
    action,
    note: null,
    createdAt: Date.now(),
  });
}

function memberOf({ business, path }: Call): Member {
  const found = business.members.find(({ membershipId }) => membershipId === path[3]);
  if (!found) throw new HttpError(404, 'Сотрудник не найден.');
  return found;
}

function toStaffUser(row: Member) {
  const { membershipId, userId, username, displayName, email, role, isActive, storeId } = row;
  const activeStoreAssignment = storeId && isActive ? { id: membershipId, storeId, updatedAt: 1 } : null;
  const stamps = { createdAt: 1, updatedAt: 1 };
  return {
    membershipId,
    userId,
    username,
    displayName,
    email,
    role,
    isActive,
    activeStoreAssignment,
    ...stamps,
  };
}
