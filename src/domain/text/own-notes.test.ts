import { expect, test } from 'vitest';
import { ownNotes, shownNote } from './own-notes';

test('what the app notes itself is read in Uzbek, what a person typed stays', () => {
  for (const note of Object.values(ownNotes)) {
    expect(shownNote(note, 'uz-Latn')).not.toMatch(/[а-яё]/i);
    expect(shownNote(note, 'ru')).toBe(note);
  }
  expect(shownNote('Отдал Азиз', 'uz-Latn')).toBe('Отдал Азиз');
});
