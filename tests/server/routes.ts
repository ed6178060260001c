import { generateUuid } from '../../src/domain/records/ids';
import { rowsOf, writeRow } from './business';
import { type Call, HttpError, type OpenCall } from './calls';
import { applyCommand } from './commands';
import { pull } from './pull';
import { changePassword, logIn, logOut, refresh } from './sessions';
import { staffRoutes } from './staff';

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
  'POST /api/sync/push': ({ business, journal, body, session }) => {
    const commands = body.commands as unknown[];
    const { role } = session.member;
    const results = commands.map((command) => applyCommand(business, journal, command, role));
    return { results, latestCursor: business.changes.length };
  },
  'GET /api/sync/commands/*/status': ({ journal, path }) => {
    const status = journal.get(path[3] ?? '');
    if (!status) throw new HttpError(404, 'Команда не найдена.');
    return status;
  },
  ...staffRoutes,
  'PUT /api/customers/*/photo': savePhoto,
  'DELETE /api/customers/*/photo': removePhoto,
  'GET /api/customers/*/photos/*': ({ photos, path }) => {
    const photo = photos.get(path[4] ?? '');
    if (!photo) throw new HttpError(404, 'Нет такого фото.');
    return photo;
  },
  'POST /api/push/devices/register': () => ({ ok: true, serverConfigured: false }),
};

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
  writeRow(call.business, 'customers', { ...customerOf(call), photoId }, Date.now());
}

function customerOf({ business, path }: Call) {
  const customer = rowsOf(business, 'customers').get(path[2] ?? '');
  if (!customer) throw new HttpError(404, 'Клиент не найден.', 'customer-not-found');
  return customer;
}
