import type { LocalPendingChange } from '../domain/commands/sync-records';
import type { AppSettings } from '../domain/records/app-settings';
import { loadLocalAppSettings } from './table-readers';

/** For whoever changes a part of the business's settings: without the rest he would write defaults over it. */
export async function loadSettingsToChange(
  pendingChanges: readonly LocalPendingChange[],
): Promise<AppSettings> {
  const settings = await loadLocalAppSettings(pendingChanges);
  if (!settings) throw new Error('Настройки ещё не загружены. Попробуйте позже.');
  return settings;
}
