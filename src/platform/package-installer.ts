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

export async function cancelApkUpdate(attemptId: string): Promise<boolean> {
  const normalized = normalizeApkAttemptId(attemptId);
  const answer = await apkInstallerPlugin.cancelUpdate({ attemptId: normalized });
  if (answer?.attemptId !== normalized || typeof answer.cancelled !== 'boolean') {
    throw new Error('Android package installer cancelled an unexpected update attempt.');
  }
  return answer.cancelled;
}
