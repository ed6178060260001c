// "Как у 1234", "как у 1234 брюк": a product of the catalogue to copy from.
import { normalizeTagChatText } from './chat-text';

export interface CopyReference<Source> {
  source: Source | null;
  /** The number of a model that no product has. */
  missing: string | null;
  /** The message without the reference. */
  rest: string;
}

const notInWord = '(?<![\\p{L}\\p{N}])';
const modelNumber = '(\\d{3,5})(?!\\d)';
/** "Как у прошлого" is a command of its own, also where a product is called "Про". */
const noPrevious = '(?!\\s*(?:прошл|предыдущ))';
const referencePatterns = [
  new RegExp(`${notInWord}как\\s+у\\s+${noPrevious}(?:${modelNumber})?\\s*(\\p{L}{3,})?`, 'u'),
  new RegExp(`${notInWord}как\\s+${modelNumber}\\s*(\\p{L}{3,})?`, 'u'),
];
/** Enough to know a word whatever its ending: "юбки" is the skirt of "юбка". */
const keyOf = (word: string) => word.slice(0, Math.min(4, Math.max(3, word.length - 1)));

export function readCopyReference<Source extends { name: string }>(
  message: string,
  catalog: readonly Source[],
): CopyReference<Source> {
  const found = referencePatterns
    .map((pattern) => pattern.exec(message))
    .find((match) => match?.[1] !== undefined || match?.[2] !== undefined);
  if (!found) return { source: null, missing: null, rest: message };
  const [reference, number, word] = found;
  const names = catalog.map((source) => ({ source, name: normalizeTagChatText(source.name) }));
  const candidates = number === undefined ? names : names.filter(({ name }) => name.includes(number));
  const byWord = word === undefined ? undefined : candidates.find(({ name }) => answersTo(name, word));
  const source = (byWord ?? (number === undefined ? undefined : candidates[0]))?.source ?? null;
  if (number === undefined && source === null) return { source, missing: null, rest: message };
  const isWordOfReference = byWord !== undefined || word === undefined;
  const cut = isWordOfReference ? reference : reference.slice(0, -word.length);
  return {
    source,
    missing: source === null ? (number ?? null) : null,
    rest: message.replace(cut, ' '),
  };
}

function answersTo(name: string, word: string): boolean {
  const key = keyOf(word);
  return name
    .split(/\s+/)
    .some((piece) => /^\p{L}{3,}$/u.test(piece) && (piece.startsWith(key) || key.startsWith(piece)));
}
