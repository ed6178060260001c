// The words that a spoken command is made of, as the recogniser writes them: lower case, without punctuation.
import { voiceInputConfig } from '../voice-settings';

const { commandPhrases } = voiceInputConfig;

export const codeWords = new Set<string>([...commandPhrases.code, 'code']);
export const quantityWords = new Set<string>(commandPhrases.quantity);
export const sizeWords = new Set(['размер', 'size']);

export const packWords = new Set([
  'пачка',
  'пачки',
  'пачек',
  'пачку',
  'пачками',
  'упаковка',
  'упаковку',
  'упаковки',
  'упаковок',
  'pack',
  'packs',
]);
export const unitWords = new Set<string>([...commandPhrases.units, 'pieces', 'piece', ...packWords, 'qty']);

/** They say «one» by themselves; any other unit word asks for a number. */
export const singularUnitWords = new Set([
  'штука',
  'штуку',
  'piece',
  'пачка',
  'пачку',
  'упаковка',
  'упаковку',
  'pack',
]);

/** They say nothing about the goods. */
export const fillerWords = new Set<string>([
  ...commandPhrases.filler,
  ...commandPhrases.code,
  ...'мне нам нужно надо пожалуйста продай продать продаем продаём дай дайте возьмем возьмём возьми'.split(
    ' ',
  ),
  ...'вот закинь это в корзину pls please add'.split(' '),
  ...'ещё еще и ну так давай давайте положи запиши пробей брат братан цвет цвета'.split(' '),
  ...'положите запишите пробейте добавьте продайте возьмите закиньте спасибо рахмат'.split(' '),
]);

export const singularThousands = new Set(['тысяча', 'тысячу']);
export const thousandWords = new Set([...singularThousands, 'тысячи', 'тысяч']);

const wordsByNumber: readonly [value: number, words: string][] = [
  [0, 'ноль нуль zero'],
  [1, 'один одна one'],
  [2, 'два две two'],
  [3, 'три three'],
  [4, 'четыре four'],
  [5, 'пять five'],
  [6, 'шесть six'],
  [7, 'семь seven'],
  [8, 'восемь eight'],
  [9, 'девять nine'],
  [10, 'десять ten'],
  [11, 'одиннадцать eleven'],
  [12, 'двенадцать twelve'],
  [13, 'тринадцать thirteen'],
  [14, 'четырнадцать fourteen'],
  [15, 'пятнадцать fifteen'],
  [16, 'шестнадцать sixteen'],
  [17, 'семнадцать seventeen'],
  [18, 'восемнадцать eighteen'],
  [19, 'девятнадцать nineteen'],
  [20, 'двадцать twenty'],
  [30, 'тридцать thirty'],
  [40, 'сорок forty'],
  [50, 'пятьдесят fifty'],
  [60, 'шестьдесят sixty'],
  [70, 'семьдесят seventy'],
  [80, 'восемьдесят eighty'],
  [90, 'девяносто ninety'],
  [100, 'сто hundred'],
  [200, 'двести'],
  [300, 'триста'],
  [400, 'четыреста'],
  [500, 'пятьсот'],
  [600, 'шестьсот'],
  [700, 'семьсот'],
  [800, 'восемьсот'],
  [900, 'девятьсот'],
];

const spelledNumbers = wordsByNumber.flatMap(([value, words]) =>
  words.split(' ').map((word) => [word, value] as const),
);

/** The words in which a code is dictated digit by digit. */
export const digitWords = new Map(
  spelledNumbers.filter(([, value]) => value < 10).map(([word, value]) => [word, String(value)]),
);

/** The added ones count goods and are never said in a code. */
export const numberWords = new Map<string, number>([
  ...spelledNumbers,
  ['пол', 0.5],
  ['половиной', 0.5],
  ['одно', 1],
  ['одну', 1],
  ['полтора', 1.5],
  ['полторы', 1.5],
  ['пара', 2],
  ['пару', 2],
]);
