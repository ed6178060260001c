import { holdsEveryWord, normalizeForSearch } from '../../domain/records/names';

type Texts = readonly (string | null | undefined)[];

/** An empty query finds everything. */
export function matchesSearchQuery(query: string, texts: Texts): boolean {
  return holdsEveryWord(searchTextOf(texts), normalizeForSearch(query));
}

/** Rows that are searched with every letter typed have this built once, when they change. */
export function searchTextOf(texts: Texts): string {
  return normalizeForSearch(texts.filter(Boolean).join(' '));
}

export function searchRows<Row extends { searchText: string }>(rows: readonly Row[], query: string): Row[] {
  const wanted = normalizeForSearch(query);
  return rows.filter(({ searchText }) => holdsEveryWord(searchText, wanted));
}
