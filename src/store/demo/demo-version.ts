import type { AppSettings } from '../../domain/records/app-settings';

/** Raised whenever the demo data change, so that a device that holds older ones is brought up to date. */
export const demoSeedVersion = 8;

export function isDemoUpToDate(settings: AppSettings | undefined): boolean {
  return settings !== undefined && settings.seedVersion >= demoSeedVersion;
}
