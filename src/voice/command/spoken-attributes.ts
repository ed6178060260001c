// Size and colour in a spoken phrase.
import { normalizeSearchText } from '../../domain/records/names';
import { sizeWords } from './spoken-words';

export interface SpokenAttributes {
  size?: string;
  color?: string;
}

const letterSize = /^(?:x{0,3}s|m|x{0,3}l)$/;
const numberSize = /^\d{1,3}(?:-\d{1,3})?$/;

const isSizeValue = (word: string) => letterSize.test(word) || numberSize.test(word);

/** Where a word «размер» says that a size stands: after it («размер 46»), or else before it («46 размер, 2 штуки»). */
export function announcedSizePositions(words: readonly string[]): number[] {
  return [...words.keys()]
    .filter((position) => sizeWords.has(words[position] ?? ''))
    .map((position) => {
      const [before = '', after = ''] = [words[position - 1], words[position + 1]];
      const isQuantityAfter = /^\d$/.test(after) && /^\d{2,3}$/.test(before);
      return isSizeValue(after) && !isQuantityAfter ? position + 1 : position - 1;
    });
}

const hardEndings = 'ый|ая|ое|ые|ого|ой|ому|ым|ую|ых|ыми|ом';
const softEndings = 'ий|яя|ее|ие|его|ей|ему|им|юю|их|ими|ем';

/** The first colour whose form is the whole word. */
const colorWordPatterns: readonly [color: string, form: RegExp][] = [
  ['черный', 'ч[её]рн', hardEndings],
  ['белый', 'бел', hardEndings],
  ['синий', 'син', softEndings],
  ['голубой', 'голуб', hardEndings.replace('ый|', '')],
  ['красный', 'красн', hardEndings],
  ['розовый', 'розов', hardEndings],
  ['оливковый', 'оливков', hardEndings],
  ['песочный', 'песочн', hardEndings],
  ['коричневый', 'коричнев', hardEndings],
  ['зеленый', 'зел[её]н', hardEndings],
  ['желтый', 'ж[её]лт', hardEndings],
  ['оранжевый', 'оранжев', hardEndings],
  ['бежевый', 'бежев', hardEndings],
  ['фиолетовый', 'фиолетов', hardEndings],
  ['серый', 'сер', hardEndings],
  ['графит', 'графит', ''],
  ...['black', 'white', 'blue', 'red', 'pink', 'green', 'brown', 'yellow', 'orange', 'beige', 'purple'].map(
    (color): [string, string, string] => [color, color, ''],
  ),
  ['grey', 'gr[ea]y', ''],
].map(([color = '', stem, endings]) => [color, new RegExp(`^${stem}(?:${endings})$`)]);

/** The first half of «черно-белый». */
const compoundColorStems = new Map([
  ['черно', 'черный'],
  ['бело', 'белый'],
  ['сине', 'синий'],
  ['голубо', 'голубой'],
  ['красно', 'красный'],
  ['розово', 'розовый'],
  ['оливково', 'оливковый'],
  ['песочно', 'песочный'],
  ['коричнево', 'коричневый'],
  ['зелено', 'зеленый'],
  ['жёлто', 'желтый'],
  ['желто', 'желтый'],
  ['оранжево', 'оранжевый'],
  ['бежево', 'бежевый'],
  ['фиолетово', 'фиолетовый'],
  ['серо', 'серый'],
]);

/** «Чёрную» is «черный»; undefined for what is no colour that traders name. */
export function canonicalColor(word: string): string | undefined {
  const spoken = normalizeSearchText(word);
  return colorWordPatterns.find(([, form]) => form.test(spoken))?.[0] ?? compoundColorStems.get(spoken);
}

/** A number is a size only beside the word «размер»; the last such size counts, and the first colour. */
export function extractSpokenAttributes(words: readonly string[]): SpokenAttributes {
  const announced = announcedSizePositions(words).map((position) => words[position] ?? '');
  const size = announced.findLast(isSizeValue) ?? words.find((word) => letterSize.test(word));
  const color = words.map(canonicalColor).find((found) => found !== undefined);
  return { ...(size !== undefined && { size }), ...(color !== undefined && { color }) };
}
