import type { TagWordGroup } from './lexicon';

/** A word that may mean several answers; "both" stands for all of them. */
export interface TagAmbiguity {
  id: 'cut' | 'warm';
  word: string;
  options: readonly TagAmbiguityOption[];
}
export type TagAmbiguityOption = { group: TagWordGroup; value: string } | { group: 'both'; value: '' };

type AmbiguousStem = Omit<TagAmbiguity, 'word'> & { stem: string };

const cuts = (...values: string[]): TagAmbiguity['options'] =>
  values.map((value) => ({ group: 'cut', value }));

/** Beginnings of words that name more than one answer. */
export const ambiguousStemTable: readonly AmbiguousStem[] = [
  { id: 'cut', stem: 'широк', options: cuts('палаццо', 'кюлоты', 'трубы') },
  { id: 'cut', stem: 'свободн', options: cuts('палаццо', 'бананы', 'алладины') },
  { id: 'cut', stem: 'узк', options: cuts('зауженные', 'скинни', 'бананы') },
  {
    id: 'warm',
    stem: 'тепл',
    options: [
      { group: 'season', value: 'winter' },
      { group: 'details', value: 'утеплённые' },
      { group: 'both', value: '' },
    ],
  },
];
