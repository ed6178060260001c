import type { UserRole } from '../../domain/records/app-settings';
import { TranslatedError } from '../../domain/text/validation-texts';

const sellersTexts = {
  ru: 'Вам не назначен магазин. Попросите владельца назначить его.',
  'uz-Latn': 'Doʻkon biriktirilmagan. Uni biriktirishni doʻkon egasidan soʻrang.',
};

/** An owner chooses a store himself, as he is told. A seller can't: he works in the one that the owner gives him. */
export const missingStoreError = (role: UserRole | undefined, toldToOwner: Error): Error =>
  role === 'seller' ? new TranslatedError((locale) => sellersTexts[locale]) : toldToOwner;
