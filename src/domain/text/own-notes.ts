import type { UiLocale } from './translate';

/** What this app itself notes in the books. It is stored, so it is Russian whatever the interface speaks. */
export const ownNotes = {
  correctedSale: 'Продажа аннулирована при сохранении исправления.',
  importedDebt: 'Стартовый долг (импорт)',
  importedCredit: 'Стартовый кредит (импорт)',
  archivedPurchase: 'Компенсация при архивации ошибочного закупа',
} as const;

const uzbekWords = new Map<string | null, string>([
  [ownNotes.correctedSale, 'Tuzatish saqlanganda savdo bekor qilindi.'],
  [ownNotes.importedDebt, 'Boshlangʻich qarz (import)'],
  [ownNotes.importedCredit, 'Boshlangʻich avans (import)'],
  [ownNotes.archivedPurchase, 'Xato xarid arxivlanganda ayrilgan summa'],
]);

/** A note as it is shown; what a person typed stays as it is. */
export function shownNote(note: string | null, locale: UiLocale): string | null {
  return (locale === 'uz-Latn' && uzbekWords.get(note)) || note;
}
