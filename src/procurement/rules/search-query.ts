import { normalizeForMatching } from '../../domain/records/names';

/** An empty query finds everything. */
export function matchesSearchQuery(query: string, texts: readonly (string | null | undefined)[]): boolean {
  return normalizeForMatching(texts.filter(Boolean).join(' ')).includes(normalizeForMatching(query));
}
