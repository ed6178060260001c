// Customers' photos lie on the server alone, so all that is done with them needs a connection.
import { z } from 'zod';
import type { MutationStatus } from '../../domain/commands/sync-records';
import { uuidSchema } from '../../domain/records/fields';
import { readJsonResponseOrNull } from '../../platform/http';
import { waitMs } from '../../platform/idle';
import { cachePhotoUrl } from '../../platform/photo-urls';
import { loadPendingChangesOfTables } from '../../store/overlay';
import { runSync } from '../../sync/exchange/run-sync';
import { authorizedApiFetch } from '../../sync/server/authorized-request';
import { CustomerPhotoError, type CustomerPhotoErrorKind } from './photo-errors';

const photoRequestTimeoutMs = 30_000;
const photoResponseMaxBytes = 4_096;
const photoNotSyncedRetryDelaysMs = [1_000, 2_000, 4_000];

const customerNotFoundCode = 'customer-not-found';
const uploadAnswerSchema = z.object({ photoId: uuidSchema });
const refusalSchema = z.object({ code: z.literal(customerNotFoundCode) });

/** Answers the id of the new photo; the customer's record gets it with a later pull. */
export async function uploadCustomerPhoto(customerId: string, jpeg: Blob): Promise<string> {
  const body = JSON.stringify({ dataBase64: await readBlobAsDataUrl(jpeg) });
  const response = await putPhoto(customerId, body);
  const answer = uploadAnswerSchema.safeParse(await readAnswer(response));
  if (!answer.success) throw new CustomerPhotoError('failed');
  cachePhotoUrl(answer.data.photoId, jpeg);
  syncSoon();
  return answer.data.photoId;
}

/** A customer who was entered a moment ago may not have reached the server, which then knows nobody of that id. */
async function putPhoto(customerId: string, body: string): Promise<Response> {
  for (let attempt = 0; ; attempt += 1) {
    const response = await customerPhotoRequest(photoPath(customerId), { method: 'PUT', body });
    if (response.ok) return response;
    const kind = await classifyPhotoFailure(response);
    const delay = photoNotSyncedRetryDelaysMs[attempt];
    // There is one already: a colleague's, or this very one, which the browser sent twice when the connection broke.
    if (kind === 'forbidden') syncSoon();
    if (kind !== 'not-synced' || delay === undefined) throw new CustomerPhotoError(kind);
    await sendCustomer(customerId);
    await waitMs(delay);
  }
}

const unsentStatuses: readonly MutationStatus[] = ['queued', 'pushing', 'retryable'];
const maxSendingMs = 60_000;
const lookEveryMs = 500;

/** A run that is under way already answers at once, so what counts is that nothing of the customer is left to send. */
async function sendCustomer(customerId: string): Promise<void> {
  await runSync().catch(() => undefined);
  for (let waited = 0; waited < maxSendingMs; waited += lookEveryMs) {
    const unsent = await loadPendingChangesOfTables(['customers'], unsentStatuses);
    if (!unsent.some(({ recordId }) => recordId === customerId)) return;
    await waitMs(lookEveryMs);
  }
}

export async function deleteCustomerPhoto(customerId: string): Promise<void> {
  const response = await customerPhotoRequest(photoPath(customerId), { method: 'DELETE' });
  if (!response.ok) throw new CustomerPhotoError(await classifyPhotoFailure(response));
  syncSoon();
}

export function requestStoredPhoto(customerId: string, photoId: string): Promise<Response> {
  return customerPhotoRequest(
    `/api/customers/${encodeURIComponent(customerId)}/photos/${encodeURIComponent(photoId)}`,
  );
}

const photoPath = (customerId: string) => `/api/customers/${encodeURIComponent(customerId)}/photo`;

async function customerPhotoRequest(path: string, description?: RequestInit): Promise<Response> {
  try {
    return await authorizedApiFetch(path, description, photoRequestTimeoutMs);
  } catch {
    throw new CustomerPhotoError('offline');
  }
}

async function classifyPhotoFailure(response: Response): Promise<CustomerPhotoErrorKind> {
  if (response.status === 404) {
    return refusalSchema.safeParse(await readAnswer(response)).success ? 'not-synced' : 'failed';
  }
  if (response.status === 403) return 'forbidden';
  return [400, 413, 422].includes(response.status) ? 'invalid' : 'failed';
}

const readAnswer = (response: Response) =>
  readJsonResponseOrNull(response, photoResponseMaxBytes, photoRequestTimeoutMs);

function syncSoon(): void {
  runSync().catch(() => undefined);
}

function readBlobAsDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(new CustomerPhotoError('invalid'));
    reader.readAsDataURL(blob);
  });
}
