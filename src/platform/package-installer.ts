import { type PluginListenerHandle, registerPlugin } from '@capacitor/core';

export interface ApkUpdateStateEvent {
  attemptId: string;
  state: 'downloading' | 'awaiting-permission' | 'opening-installer' | 'failed';
  progress?: unknown;
  code?: unknown;
  message?: unknown;
}

export interface ApkInstallerPlugin {
  startUpdate(request: {
    attemptId: string;
    downloadUrl: string;
    expectedVersionCode: string;
  }): Promise<{ attemptId: string; installerOpened: boolean }>;
  cancelUpdate(request: { attemptId: string }): Promise<{ attemptId: string; cancelled: boolean }>;
  addListener(
    eventName: 'updateState',
    listener: (event: ApkUpdateStateEvent) => void,
  ): Promise<PluginListenerHandle>;
}

export const apkInstallerPlugin = registerPlugin<ApkInstallerPlugin>('ApkInstaller');

export const maxNativeUpdateCodeLength = 80;
export const maxNativeUpdateMessageLength = 2000;

export const uuidV4Pattern = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;
export const maxRetiredApkAttempts = 64;

/** Removes the event listener of each attempt under way. */
export const apkAttemptCleanups = new Map<string, () => void | Promise<void>>();

/** Attempts whose listeners were given up, oldest first; they must not start again. */
export const retiredApkAttemptIds = new Set<string>();

export function normalizeApkAttemptId(attemptId: string): string {
  const normalized = attemptId.trim().toLowerCase();
  if (!uuidV4Pattern.test(normalized)) throw new Error('Android update attempt ID must be a valid UUID v4.');
  return normalized;
}

export function formatVersionCode(versionCode: number): string {
  if (!Number.isSafeInteger(versionCode) || versionCode < 1) {
    throw new Error('Android update version code must be a positive safe integer.');
  }
  return String(versionCode);
}

export function clampProgressPercent(progress: unknown): number | undefined {
  if (typeof progress !== 'number' || !Number.isFinite(progress)) return undefined;
  return Math.min(100, Math.max(0, Math.round(progress)));
}

export function rememberRetiredApkAttempt(attemptId: string): void {
  retiredApkAttemptIds.delete(attemptId);
  retiredApkAttemptIds.add(attemptId);
  for (const oldest of retiredApkAttemptIds) {
    if (retiredApkAttemptIds.size <= maxRetiredApkAttempts) break;
    retiredApkAttemptIds.delete(oldest);
  }
}

export async function retireApkUpdateAttempt(attemptId: string): Promise<void> {
  const normalized = normalizeApkAttemptId(attemptId);
  rememberRetiredApkAttempt(normalized);
  await apkAttemptCleanups.get(normalized)?.();
}

export interface PackageRequest {
  attemptId: string;
  downloadUrl: string;
  expectedVersionCode: number;
}

/** Ends once the system's installer is open. Until then every step of this attempt is told. */
export async function startApkUpdate(
  { attemptId, downloadUrl, expectedVersionCode }: PackageRequest,
  onState: (event: ApkUpdateStateEvent, progress: number | undefined) => void,
): Promise<void> {
  const request = {
    attemptId: normalizeApkAttemptId(attemptId),
    downloadUrl,
    expectedVersionCode: formatVersionCode(expectedVersionCode),
  };
  let fail: (error: Error) => void = () => undefined;
  const failure = new Promise<never>((_resolve, reject) => {
    fail = reject;
  });
  // It may come before anybody waits for it.
  failure.catch(() => undefined);
  const listener = await apkInstallerPlugin.addListener('updateState', (event) => {
    if (event.attemptId !== request.attemptId) return;
    onState(event, clampProgressPercent(event.progress));
    if (event.state === 'failed') fail(nativeFailure(event));
  });
  const cleanup = async () => {
    if (apkAttemptCleanups.get(request.attemptId) !== cleanup) return;
    apkAttemptCleanups.delete(request.attemptId);
    await listener.remove().catch(() => undefined);
  };
  apkAttemptCleanups.set(request.attemptId, cleanup);
  try {
    if (retiredApkAttemptIds.has(request.attemptId)) throw new RetiredApkAttemptError();
    const answer = await Promise.race([apkInstallerPlugin.startUpdate(request), failure]);
    if (answer.attemptId !== request.attemptId || !answer.installerOpened) {
      throw new Error('Android package installer did not open.');
    }
  } finally {
    retiredApkAttemptIds.delete(request.attemptId);
    await cleanup();
  }
}

/** The attempt had already been given up when its listener was in place. */
export class RetiredApkAttemptError extends Error {
  readonly code = 'NATIVE_UPDATE_LISTENER_RETIRED';

  constructor() {
    super('Android update listener was retired after a timeout.');
  }
}

function nativeFailure({ code, message }: ApkUpdateStateEvent): Error {
  const text = trimmedText(message) || 'Android package installer reported an update failure.';
  return Object.assign(new Error(text), { code: trimmedText(code) || 'NATIVE_UPDATE_FAILED' });
}

const trimmedText = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

const nativeCodePattern = /^[A-Z][A-Z0-9_]*$/;

/** What may be shown of a failure that the shell reports; null for anything that is not its own. */
export function parseNativeUpdateError(error: unknown): { code: string; message: string | null } | null {
  if (typeof error !== 'object' || error === null) return null;
  const fields: { code?: unknown; message?: unknown } = error;
  const code = trimmedText(fields.code);
  if (code.length > maxNativeUpdateCodeLength || !nativeCodePattern.test(code)) return null;
  return { code, message: trimmedText(fields.message).slice(0, maxNativeUpdateMessageLength) || null };
}

export async function cancelApkUpdate(attemptId: string): Promise<boolean> {
  const normalized = normalizeApkAttemptId(attemptId);
  const answer = await apkInstallerPlugin.cancelUpdate({ attemptId: normalized });
  if (answer?.attemptId !== normalized || typeof answer.cancelled !== 'boolean') {
    throw new Error('Android package installer cancelled an unexpected update attempt.');
  }
  return answer.cancelled;
}
