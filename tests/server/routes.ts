import { generateUuid } from '../../src/domain/records/ids';
import { assignStore, listOf, type Member, rowsOf, writeRow } from './business';
import { type Call, HttpError, type OpenCall } from './calls';
import { applyCommand } from './commands';
import { pull } from './pull';
import { changePassword, logIn, logOut, refresh } from './sessions';

/** What anybody may ask. */
export const openRoutes: Record<string, (call: OpenCall) => unknown> = {
  'POST /api/auth/login': logIn,
  'POST /api/auth/refresh': refresh,
  'GET /api/app-version': () => ({
    versionCode: 200,
    minSupportedAppVersionCode: 200,
    downloadUrl: null,
    releaseTitle: null,
    releaseNotes: [],
  }),
};

/** A star stands for one part of the path. Bytes are answered as a picture, anything else as JSON. */
export const routes: Record<string, (call: Call) => unknown> = {
  'POST /api/auth/change-password': changePassword,
  'POST /api/auth/logout': logOut,
  'POST /api/sync/pull': pull,
  'POST /api/sync/push': ({ business, journal, body }) => {
    const commands = body.commands as unknown[];
    const results = commands.map((command) => applyCommand(business, journal, command));
    return { results, latestCursor: business.changes.length };
  },
  'GET /api/sync/commands/*/status': ({ journal, path }) => {
    const status = journal.get(path[3] ?? '');
    if (!status) throw new HttpError(404, 'Команда не найдена.');
    return status;
  },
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
    auditEvents: [],
  }),
  'POST /api/business/users': ({ business, body }) => {
    const email = String(body.email);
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
    return { user: toStaffUser(created) };
  },
  'PATCH /api/business/users/*/display-name': (call) => {
    const seller = memberOf(call);
    seller.displayName = String(call.body.displayName);
    const { membershipId, userId, displayName } = seller;
    return { profile: { membershipId, userId, displayName, updatedAt: Date.now() } };
  },
  'POST /api/business/users/*/move-store': (call) =>
    assignStore(call.business, memberOf(call), String(call.body.storeId), Date.now()),
  'POST /api/business/users/*/deactivate': (call) => {
    memberOf(call).isActive = false;
  },
  'POST /api/business/users/*/reactivate': (call) => {
    memberOf(call).isActive = true;
    assignStore(call.business, memberOf(call), String(call.body.storeId), Date.now());
  },
  'POST /api/business/users/*/reset-password': (call) => {
    Object.assign(memberOf(call), { password: String(call.body.password), passwordChangeRequired: true });
  },
  'PATCH /api/business/stores/*': ({ business, path, body }) => {
    const store = listOf(business, 'stores').find(({ id }) => id === path[3]);
    if (!store) throw new HttpError(404, 'Магазин не найден.');
    const { name, color } = body;
    writeRow(business, 'stores', { ...store, name, color, updatedAt: Date.now() }, Date.now());
  },
  'PUT /api/customers/*/photo': savePhoto,
  'DELETE /api/customers/*/photo': removePhoto,
  'GET /api/customers/*/photos/*': ({ photos, path }) => {
    const photo = photos.get(path[4] ?? '');
    if (!photo) throw new HttpError(404, 'Нет такого фото.');
    return photo;
  },
  'POST /api/push/devices/register': () => ({ ok: true, serverConfigured: false }),
};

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

function savePhoto(call: Call): object {
  const customer = customerOf(call);
  if (customer.photoId !== null && call.session.member.role !== 'owner')
    throw new HttpError(403, 'Нет прав.');
  const [, content = ''] = String(call.body.dataBase64).split(';base64,');
  if (content === '') throw new HttpError(422, 'Это не фото.');
  const photoId = generateUuid();
  call.photos.set(photoId, Buffer.from(content, 'base64'));
  setPhoto(call, photoId);
  return { photoId };
}

function removePhoto(call: Call): void {
  if (call.session.member.role !== 'owner') throw new HttpError(403, 'Нет прав.');
  setPhoto(call, null);
}

function setPhoto(call: Call, photoId: string | null): void {
  const now = Date.now();
  writeRow(call.business, 'customers', { ...customerOf(call), photoId, updatedAt: now }, now);
}

function customerOf({ business, path }: Call) {
  const customer = rowsOf(business, 'customers').get(path[2] ?? '');
  if (!customer) throw new HttpError(404, 'Клиент не найден.', 'customer-not-found');
  return customer;
}
