import type { UserRole } from '../../domain/records/app-settings';
import { TranslatedError } from '../../domain/text/validation-texts';
import { awaitsFirstData, readSyncState } from './sync-state';

const sellersTexts = {
  ru: 'Вам не назначен магазин. Попросите владельца назначить его.',
  'uz-Latn': 'Doʻkon biriktirilmagan. Uni biriktirishni doʻkon egasidan soʻrang.',
};

const loadingTexts = {
  ru: 'Данные магазина ещё загружаются. Повторите чуть позже.',
  'uz-Latn': 'Doʻkon maʻlumotlari hali yuklanmoqda. Birozdan keyin qayta urinib koʻring.',
};

/** An owner chooses a store himself, as he is told. A seller can't: he works in the one that the owner gives him. */
export const missingStoreError = (role: UserRole | undefined, toldToOwner: Error): Error =>
  role === 'seller' ? new TranslatedError((locale) => sellersTexts[locale]) : toldToOwner;

/** For what stays open while the data of a seller's new store load: only then is it known whether he has one. */
export async function refuseWithoutStore(role: UserRole | undefined, toldToOwner: Error): Promise<never> {
  const isLoading = role === 'seller' && awaitsFirstData(await readSyncState());
  throw isLoading
    ? new TranslatedError((locale) => loadingTexts[locale])
    : missingStoreError(role, toldToOwner);
}
