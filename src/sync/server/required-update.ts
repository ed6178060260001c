import { readJsonResponseOrNull } from '../../platform/http';
import { normalizeAbsoluteUrl } from '../../platform/http-urls';

export const appVersionMaxResponseBytes = 262_144;
export const requiredUpdateBodyTimeoutMs = 5000;
export const maxReleaseTitleLength = 500;
export const maxReleaseNotes = 50;
export const maxReleaseNoteLength = 2000;
export const maxUpdateMessageLength = 2000;

export const requiredUpdateMessageRu =
  'Эта версия больше не поддерживается сервером. Чтобы продолжить работу и синхронизацию, установите последнее обновление.';

/** What the server says of the app's builds, on request and whenever it refuses one that is too old. */
export interface AppVersionRecord {
  versionCode: number;
  minSupportedAppVersionCode: number;
  downloadUrl: string | null;
  releaseTitle: string | null;
  releaseNotes: string[];
  code?: string;
  message?: string;
}

/** This build is no longer served. Nothing may swallow it: the whole app has to make way for the update. */
export class RequiredAppUpdateError extends Error {
  override readonly name = 'RequiredAppUpdateError';
  readonly payload: AppVersionRecord;

  constructor(payload: AppVersionRecord) {
    super(payload.message ?? requiredUpdateMessageRu);
    this.payload = payload;
  }
}

export function parseAppVersionPayload(value: unknown): AppVersionRecord | null {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return null;
  const fields: Partial<Record<keyof AppVersionRecord, unknown>> = value;
  const { versionCode, minSupportedAppVersionCode } = fields;
  if (!isIntegerFrom(1, versionCode) || !isIntegerFrom(0, minSupportedAppVersionCode)) return null;
  return {
    versionCode,
    minSupportedAppVersionCode,
    downloadUrl: normalizeAbsoluteUrl(fields.downloadUrl),
    releaseTitle: textCutTo(maxReleaseTitleLength, fields.releaseTitle) ?? null,
    releaseNotes: parseReleaseNotes(fields.releaseNotes),
    code: typeof fields.code === 'string' ? fields.code : undefined,
    message: textCutTo(maxUpdateMessageLength, fields.message),
  };
}

function parseReleaseNotes(value: unknown): string[] {
  if (!Array.isArray(value)) return [];
  return value
    .filter((note) => typeof note === 'string')
    .slice(0, maxReleaseNotes)
    .map((note) => note.slice(0, maxReleaseNoteLength));
}

function isIntegerFrom(lowest: number, value: unknown): value is number {
  return typeof value === 'number' && Number.isSafeInteger(value) && value >= lowest;
}

function textCutTo(maxLength: number, value: unknown): string | undefined {
  return typeof value === 'string' ? value.slice(0, maxLength) : undefined;
}

/** Uses up the body of a 426 answer and leaves every other one unread. */
export async function readRequiredUpdateFromResponse(
  response: Response,
): Promise<RequiredAppUpdateError | null> {
  if (response.status !== 426) return null;
  const body = await readJsonResponseOrNull(
    response,
    appVersionMaxResponseBytes,
    requiredUpdateBodyTimeoutMs,
  );
  const record = parseAppVersionPayload(body);
  return record && new RequiredAppUpdateError(record);
}

export async function throwIfUpdateRequired(response: Response): Promise<void> {
  const requiredUpdate = await readRequiredUpdateFromResponse(response);
  if (requiredUpdate) throw requiredUpdate;
}
