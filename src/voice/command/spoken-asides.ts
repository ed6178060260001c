// Numbers that are no quantity: one that was taken back, and a price.
import { isAcceptableQuantity } from './glued-code';
import { readSpokenNumber, type SpokenToken } from './spoken-tokens';
import { packWords, unitWords } from './spoken-words';

const correctionWords = new Set(['нет', 'точнее', 'вернее']);
const priceWords = new Set(['по', 'за']);
const currencyWords = new Set(['сум', 'сумов']);

/** «Две пачки, нет, три» are three packs, and «2512, нет, 2085» is 2085. */
export function takeBackCorrected(tokens: readonly SpokenToken[]): readonly SpokenToken[] {
  for (const [position, { text }] of tokens.entries()) {
    if (!correctionWords.has(text)) continue;
    const wrong = readCountBefore(tokens, position);
    const right = readSpokenNumber(tokens, position + 1);
    // A quantity takes back no code.
    if (!wrong || !right || isAcceptableQuantity(wrong.value) !== isAcceptableQuantity(right.value)) continue;
    const end = position + 1 + right.length;
    const hasUnit = isUnitWord(tokens[end]);
    return takeBackCorrected([
      ...tokens.slice(0, wrong.start),
      ...tokens.slice(position + 1, end),
      ...(hasUnit ? [] : wrong.unit),
      ...tokens.slice(end),
    ]);
  }
  return tokens;
}

function readCountBefore(tokens: readonly SpokenToken[], position: number) {
  const unitToken = tokens[position - 1];
  const unit: SpokenToken[] = isUnitWord(unitToken)
    ? [{ text: packWords.has(unitToken?.text ?? '') ? 'пачек' : 'штук', madeOf: 'word' }]
    : [];
  for (let start = 0; start < position - unit.length; start += 1) {
    const number = readSpokenNumber(tokens, start);
    if (number && start + number.length === position - unit.length) return { ...number, start, unit };
  }
  return null;
}

/** «Пять по восемьдесят тысяч»; but «по две пачки» says how many. */
export function findPrice(tokens: readonly SpokenToken[]): readonly SpokenToken[] {
  for (const [start, { text }] of tokens.entries()) {
    const price = priceWords.has(text) ? readSpokenNumber(tokens, start + 1) : null;
    if (!price) continue;
    const end = start + 1 + price.length;
    if (isUnitWord(tokens[end])) continue;
    return tokens.slice(start, currencyWords.has(tokens[end]?.text ?? '') ? end + 1 : end);
  }
  return [];
}

const isUnitWord = (token: SpokenToken | undefined) => unitWords.has(token?.text ?? '');
