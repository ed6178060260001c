import { normalizeForMatching, normalizeOptionalText } from '../../domain/records/names';

type OptionalText = string | null | undefined;

const noLetterOrDigit = /[^\p{L}\p{N}]+/gu;

/** The form in which words are compared: letters and digits, with single spaces between the words. */
export function normalizeAttributeText(text: OptionalText): string {
  return normalizeForMatching(text ?? '')
    .replace(noLetterOrDigit, ' ')
    .trim();
}

/** The form in which a typed word is stored; null when nothing is left of it. */
export function cleanAttributeText(text: OptionalText): string | null {
  return normalizeOptionalText(text?.normalize('NFKC'));
}

/** Cleans the texts; of those that compare equal the first one stays. */
export function dedupeCleanTexts(
  texts: readonly string[],
  comparisonFormOf: (text: string) => string,
): string[] {
  const firstForms = new Map<string, string>();
  for (const entry of texts) {
    const text = cleanAttributeText(entry) ?? '';
    const key = comparisonFormOf(text);
    if (key !== '' && !firstForms.has(key)) firstForms.set(key, text);
  }
  return [...firstForms.values()];
}

export function dedupeTagTexts(texts: readonly string[]): string[] {
  return dedupeCleanTexts(texts, normalizeAttributeText);
}
