/*
 * Holds the rules for showing release notes, free of any interface code: whether there is
 * something to show, which notes are folded, how the folded ones are counted and where a note's
 * title ends.
 */
import { selectRussianPluralForm } from '../domain/format/numbers';
import type { UiLocale } from '../domain/text/translate';
import { translateUpdateText } from './update-texts';

export interface ReleaseText {
  releaseTitle: string | null;
  releaseNotes: readonly string[];
}

export function hasReleaseInfoContent({ releaseTitle, releaseNotes }: ReleaseText): boolean {
  return Boolean(releaseTitle) || releaseNotes.length > 0;
}

/** Release notes shown before the line that counts the folded ones. */
export const releaseNoteHighlightLimit = 3;

export function splitReleaseNotes(notes: readonly string[], limit: number = releaseNoteHighlightLimit) {
  return { visibleNotes: notes.slice(0, limit), hiddenNotes: notes.slice(limit) };
}

export function formatMoreHighlightsLabel(count: number, locale: UiLocale = 'ru'): string {
  // The Russian rule picks the form whatever the locale, so all three keys are looked up in each
  // language.
  const label = (form: 'one' | 'few' | 'many') =>
    translateUpdateText(locale, `update.moreHighlights.${form}`, { count });
  return selectRussianPluralForm(count, [label('one'), label('few'), label('many')]);
}

export interface ReleaseNoteLine {
  title: string | null;
  detail: string;
}

/** Notes are often written as "Sales: the total no longer jumps"; the first words then become a title. */
export function splitReleaseNoteLine(note: string): ReleaseNoteLine {
  const text = note.trim();
  // The order is a preference: a colon wins over an earlier dash. Only the first occurrence of
  // each separator is tried.
  for (const separator of [': ', ' - ', ' | ']) {
    const position = text.indexOf(separator);
    // Covers both a missing separator (-1) and one at the very start, which would leave no title.
    if (position <= 0) continue;
    const title = text.slice(0, position).trim();
    const detail = text.slice(position + separator.length).trim();
    // "Чек | печать: да" fails at the colon, its detail having 2 characters, and is split at the
    // bar, with 10.
    if (title.length >= 3 && title.length <= 52 && detail.length >= 8) return { title, detail };
  }
  return { title: null, detail: text };
}
