import { isNativeApp, loadAppPlugin } from './native-shell';

let nativeBuildNumber: Promise<number> | null = null;

/** Digits of a build, 0 for anything that is none. */
export function parseBuildNumber(value: unknown): number {
  if (typeof value !== 'string' && typeof value !== 'number') return 0;
  const text = String(value).trim();
  const buildNumber = Number(text);
  return /^[0-9]+$/.test(text) && Number.isSafeInteger(buildNumber) ? buildNumber : 0;
}

export async function fetchNativeBuildNumber(): Promise<number> {
  const { App } = await loadAppPlugin();
  return parseBuildNumber((await App.getInfo()).build);
}

/** The shell is asked once; only a failed question is asked again. */
export function readNativeBuildNumber(): Promise<number> {
  if (!isNativeApp()) return Promise.resolve(0);
  nativeBuildNumber ??= fetchNativeBuildNumber().catch((error: unknown) => {
    nativeBuildNumber = null;
    throw error;
  });
  return nativeBuildNumber;
}

/** The web build carries no number of its own. */
export function readWebBuildNumber(): number {
  return 0;
}

export async function readAppBuildNumber(): Promise<number> {
  return (await readNativeBuildNumber()) || readWebBuildNumber();
}
