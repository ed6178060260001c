import { isSameJsonValue } from '../../domain/commands/sync-records';
import { record } from '../../domain/records/fields';
import type { AuthSession } from '../../domain/records/session';
import {
  type BusinessStaffProfile,
  businessStaffProfileSchema,
  type StaffDirectoryResponse,
  type StaffUser,
  staffDirectoryResponseSchema,
  staffProfilesResponseSchema,
  staffUserResponseSchema,
} from '../../domain/records/staff';
import {
  apiRequestTimeoutMs,
  discardBody,
  readErrorMessage,
  readJsonResponse,
  syncResponseLimitBytes,
} from '../../platform/http';
import { posDatabase } from '../../store/database';
import { assertSessionIdentity, loadAuthSession } from '../queue/sync-state';
import { authorizedRequest, sendAuthorizedRequest } from './authorized-request';

// Members and stores are changed on the server directly: none of this waits in the queue.

interface AdminCall {
  method: 'GET' | 'POST' | 'PATCH';
  path: string;
  body?: object;
  /** Shown when the server gives no reason of its own. */
  failure: string;
}

async function send({ method, path, body, failure }: AdminCall): Promise<Response> {
  const response = await authorizedRequest(path, { method, body: body && JSON.stringify(body) });
  if (!response.ok) {
    throw new Error(await readErrorMessage(response, failure), { cause: { refusedWith: response.status } });
  }
  return response;
}

/** The server has read the request and does not want it. After any other failure it may have done it all the same. */
export function isServerRefusal(error: unknown): boolean {
  return (statusOf(error) ?? 500) < 500;
}

/** Somebody else has it already: the address of a new seller. */
export const isTaken = (error: unknown): boolean => statusOf(error) === 409;

function statusOf(error: unknown): number | undefined {
  const cause: { refusedWith?: number } | undefined =
    error instanceof Error ? Object(error.cause) : undefined;
  return cause?.refusedWith;
}

async function request(call: AdminCall): Promise<unknown> {
  return readJsonResponse(await send(call), syncResponseLimitBytes, apiRequestTimeoutMs);
}

async function command(call: AdminCall): Promise<void> {
  discardBody(await send(call));
}

function memberPath(membershipId: string, operation: string): string {
  return `/api/business/users/${encodeURIComponent(membershipId)}/${operation}`;
}

/** The names under which the screens show who did what. */
export async function refreshStaffProfiles(): Promise<BusinessStaffProfile[]> {
  const session = await loadAuthSession();
  if (!session?.user.businessId) return [];
  const answer = await request({
    method: 'GET',
    path: '/api/business/staff-profiles',
    failure: 'Не удалось обновить имена сотрудников.',
  });
  const { businessId, profiles } = staffProfilesResponseSchema.parse(answer);
  if (businessId !== session.user.businessId) {
    throw new Error('Сервер вернул имена сотрудников другого бизнеса.');
  }
  const { businessStaffProfiles, authSession } = posDatabase;
  await posDatabase.transaction('rw', businessStaffProfiles, authSession, async () => {
    await assertSessionIdentity(session);
    // This comes with every sync, and whatever shows a name reads everything anew after a write.
    const stored = await businessStaffProfiles.toArray();
    const isStored = (profile: BusinessStaffProfile) =>
      stored.some((known) => isSameJsonValue(known, profile));
    if (stored.length === profiles.length && profiles.every(isStored)) return;
    await businessStaffProfiles.clear();
    await businessStaffProfiles.bulkPut(profiles);
  });
  return profiles;
}

/** For a member whom the server has let in, but whose session is not stored here. */
export async function fetchColleagueNames(
  session: AuthSession,
  userIds: readonly string[],
): Promise<string[]> {
  const response = await sendAuthorizedRequest(session, '/api/business/staff-profiles');
  const answer = await readJsonResponse(response, syncResponseLimitBytes, apiRequestTimeoutMs);
  const { profiles } = staffProfilesResponseSchema.parse(answer);
  return profiles.filter(({ userId }) => userIds.includes(userId)).map(({ displayName }) => displayName);
}

export async function fetchBusinessUsers(): Promise<StaffDirectoryResponse> {
  const answer = await request({
    method: 'GET',
    path: '/api/business/users',
    failure: 'Не удалось загрузить сотрудников текущего бизнеса.',
  });
  return staffDirectoryResponseSchema.parse(answer);
}

export async function createSeller(
  displayName: string,
  email: string,
  password: string,
  storeId: string,
): Promise<StaffUser> {
  const answer = await request({
    method: 'POST',
    path: '/api/business/users',
    body: { displayName, email, password, storeId },
    failure: 'Не удалось создать продавца для текущего бизнеса.',
  });
  const { user } = staffUserResponseSchema.parse(answer);
  const { membershipId, userId, displayName: name, updatedAt } = user;
  await showProfile({ membershipId, userId, displayName: name, updatedAt });
  return user;
}

/** The server has it, also when the phone is full: then the name comes with a later sync. */
async function showProfile(profile: BusinessStaffProfile): Promise<void> {
  await posDatabase.businessStaffProfiles.put(profile).catch(() => undefined);
}

const renamedMemberSchema = record(() => ({ profile: businessStaffProfileSchema }));

export async function renameStaffMember(
  membershipId: string,
  displayName: string,
): Promise<BusinessStaffProfile> {
  const answer = await request({
    method: 'PATCH',
    path: memberPath(membershipId, 'display-name'),
    body: { displayName },
    failure: 'Не удалось изменить имя сотрудника.',
  });
  const { profile } = renamedMemberSchema.parse(answer);
  await showProfile(profile);
  return profile;
}

export function moveSellerToStore(membershipId: string, storeId: string): Promise<void> {
  return command({
    method: 'POST',
    path: memberPath(membershipId, 'move-store'),
    body: { storeId },
    failure: 'Не удалось переместить продавца.',
  });
}

export function deactivateSeller(membershipId: string): Promise<void> {
  return command({
    method: 'POST',
    path: memberPath(membershipId, 'deactivate'),
    failure: 'Не удалось отключить продавца.',
  });
}

export function reactivateSeller(membershipId: string, storeId: string): Promise<void> {
  return command({
    method: 'POST',
    path: memberPath(membershipId, 'reactivate'),
    body: { storeId },
    failure: 'Не удалось включить продавца.',
  });
}

export function resetSellerPassword(membershipId: string, password: string): Promise<void> {
  return command({
    method: 'POST',
    path: memberPath(membershipId, 'reset-password'),
    body: { password },
    failure: 'Не удалось сбросить пароль продавца.',
  });
}

export function updateStoreNameAndColor(storeId: string, name: string, color: string | null): Promise<void> {
  return command({
    method: 'PATCH',
    path: `/api/business/stores/${encodeURIComponent(storeId)}`,
    body: { name, color },
    failure: 'Не удалось обновить магазин.',
  });
}
