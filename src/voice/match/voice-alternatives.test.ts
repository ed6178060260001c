import { describe, expect, it } from 'vitest';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import { sampleVoiceRow, sampleVoiceRows } from '../sample-rows';
import { decideVoiceAlternatives } from './voice-alternatives';
import { buildVoiceCatalogOptions } from './voice-catalog';

/** «adds 2 packs of Джинсы 3012», «asks», «finds nothing» or «is out of stock: Белый / 46-52». */
function outcomeOf(texts: string | string[], rows: readonly VariantPickerRow[] = sampleVoiceRows): string {
  const decision = decideVoiceAlternatives([texts].flat(), buildVoiceCatalogOptions(rows));
  const { kind, blockedUnavailable, command, quantity, topMatch } = decision;
  const option = topMatch?.option;
  if (blockedUnavailable) return `out of stock: ${option?.variantLabel}`;
  if (kind === 'not-found') return 'nothing';
  const goods = [option?.productLabel, option?.colorNote].filter(Boolean).join(' ');
  return `${kind === 'auto-add' ? 'adds' : 'asks'} ${quantity} ${command.quantityUnit}: ${goods}`;
}

const phrases: [phrase: string, outcome: string][] = [
  ['2085, 5 штук', 'adds 5 pieces: 2085 Черный'],
  ['20855 штук', 'adds 5 pieces: 2085 Черный'],
  ['2085 белая 3 штуки', 'out of stock: Белый / 46-52'],
  ['208 пять штук', 'asks 5 pieces: 2086 Синий'],
  ['2086 размер xxl', 'nothing'],
  ['2086 размер m', 'adds 1 pieces: 2086 Синий'],
  ['джинсы 3012 две пачки', 'adds 2 packs: Джинсы 3012'],
  ['черный', 'asks 1 pieces: 2085 Черный'],
  ['футболка 2086 синяя', 'asks 1 pieces: 2086 Синий'],
  ['дай пять', 'nothing'],

  // A size is no quantity
  ['2085 чёрная 46', 'asks 46 pieces: 2085 Черный'],
  ['джинсы 3012 32', 'asks 32 pieces: Джинсы 3012'],
  ['2085 48 чёрная', 'asks 1 pieces: 2085 Черный'],
  ['2085 48 чёрная пачка', 'adds 1 packs: 2085 Черный'],
  ['2086 двадцать', 'adds 20 pieces: 2086 Синий'],
  ['2085 чёрная 46 штук', 'adds 46 pieces: 2085 Черный'],

  // Numbers in words
  ['две тысячи восемьдесят пять, чёрная, две пачки', 'adds 2 packs: 2085 Черный'],
  ['три тысячи двенадцать пять штук', 'adds 5 pieces: Джинсы 3012'],
  ['3012 две тысячи штук', 'nothing'],

  // A code in parts, as it is called in the hall and as recognisers write it
  ['двадцать восемьдесят пять чёрная две пачки', 'adds 2 packs: 2085 Черный'],
  ['тридцать двенадцать пять штук', 'adds 5 pieces: Джинсы 3012'],
  ['три ноль один два пять штук', 'adds 5 pieces: Джинсы 3012'],
  ['20 85 2 пачки', 'adds 2 packs: 2085 Черный'],
  ['20.85, 2 пачки', 'adds 2 packs: 2085 Черный'],
  ['джинсы 30 12', 'asks 1 pieces: Джинсы 3012'],
  ['три тысячи двенадцать одну пачку', 'adds 1 packs: Джинсы 3012'],
  ['3012 десять пятнадцать штук', 'nothing'],

  // What sellers say around it
  ['ещё пачку 3012', 'adds 1 packs: Джинсы 3012'],
  ['запишите 2085-ю чёрную две пачки, спасибо', 'adds 2 packs: 2085 Черный'],
  ['добавьте 3012 пять штук, рахмат', 'adds 5 pieces: Джинсы 3012'],
  ['3012 пачек пять', 'adds 5 packs: Джинсы 3012'],
  ['3012 две пачки, нет, три', 'adds 3 packs: Джинсы 3012'],
  ['3012 одну пачку, нет, пять штук', 'adds 5 pieces: Джинсы 3012'],
  ['3012, нет, 2086 пять штук', 'adds 5 pieces: 2086 Синий'],
  ['3012 10%', 'asks 1 pieces: Джинсы 3012'],
  ['3012 пять по восемьдесят', 'asks 5 pieces: Джинсы 3012'],

  // Never half of what was said
  ['3012 пачку и две штуки', 'nothing'],
  ['3012 полторы пачки', 'nothing'],
  ['3012 пачку, 2086 пачку', 'asks 1 packs: Джинсы 3012'],
  ['2085а чёрная', 'asks 1 pieces: 2085 Черный'],
  ['2085-2', 'asks 1 pieces: 2085 Черный'],
];

describe('a phrase', () => {
  it.each(phrases)('%s: %s', (phrase, outcome) => {
    expect(outcomeOf(phrase)).toBe(outcome);
  });

  it('means the model of that number, not one that begins with it', () => {
    const rows = [...sampleVoiceRows, sampleVoiceRow({ label: '208' })];
    expect(outcomeOf('2085 штуку чёрную', rows)).toBe('adds 1 pieces: 2085 Черный');
    expect(outcomeOf('20855 штук', rows)).toBe('adds 5 pieces: 2085 Черный');
  });

  it('names the colour as a whole', () => {
    const colors = ['Синий', 'Темно-синий', 'Черный'].map((label) => ({ label, piecesPerPack: 6 }));
    const rows = [sampleVoiceRow({ label: '505', colors })];
    expect(outcomeOf('505 синие две пачки', rows)).toBe('adds 2 packs: 505 Синий');
    expect(outcomeOf('505 тёмно-синие две пачки', rows)).toBe('adds 2 packs: 505 Темно-синий');
    expect(outcomeOf('505 чёрно-белые две пачки', rows)).toBe('asks 2 packs: 505 Черный');
  });

  it('keeps the question for its goods when its number could be split otherwise', () => {
    const rows = [
      sampleVoiceRow({ label: '2085', colors: [{ label: 'Черный' }, { label: 'Белый' }] }),
      sampleVoiceRow({ label: '208' }),
    ];
    expect(outcomeOf('20858 пачек', rows)).toBe('asks 8 packs: 2085 Белый');
  });

  it('ends in a number that may belong to the name', () => {
    const rows = ['Air 90', 'Барби 12', 'Барби 15', 'Брюки 21'].map((label) =>
      sampleVoiceRow({ label, piecesPerPack: 6 }),
    );
    expect(outcomeOf('air 90', rows)).toBe('asks 1 pieces: Air 90');
    expect(outcomeOf('барби 15', rows)).toBe('adds 1 pieces: Барби 15');
    expect(outcomeOf('брюки 21 пачку', rows)).toBe('asks 1 packs: Брюки 21');
    expect(outcomeOf('air 90 две пачки', rows)).toBe('adds 2 packs: Air 90');
    expect(outcomeOf('air 90 штук', rows)).toBe('adds 90 pieces: Air 90');
    expect(outcomeOf('барби 15', [...rows, sampleVoiceRow({ label: 'Барби' })])).toBe(
      'asks 15 pieces: Барби',
    );
  });

  it('is told from its code that the goods are sold out', () => {
    const coats = sampleVoiceRow({ label: '7701', colors: [{ label: 'Синий', isAvailable: false }] });
    expect(outcomeOf('7701 две пачки', [...sampleVoiceRows, coats])).toBe('out of stock: Синий');
  });

  it('adds nothing when the number it says is sold out and another begins alike', () => {
    expect(outcomeOf('301 пять штук')).toBe('asks 5 pieces: Джинсы 3012');
  });

  it('does not take a number that was left over for a part of the code', () => {
    expect(outcomeOf('2085 2 пожалуйста')).toBe('asks 1 pieces: 2085 Черный');
    expect(outcomeOf('2085 штук')).toBe('asks 1 pieces: 2085 Черный');
  });
});

describe('the further guesses of the recogniser', () => {
  const rows = [
    sampleVoiceRow({ label: '2085', colors: [{ label: 'Черный / 46-52' }, { label: 'Белый / 46-52' }] }),
    sampleVoiceRow({ label: '1085', colors: [{ label: 'Белый' }] }),
  ];

  it.each<[texts: string[], outcome: string]>([
    // They answer the question of the first, and don't put other goods or numbers in its place.
    [['2085', '1085'], 'asks 1 pieces: 2085 Белый'],
    [['2085', '2085 белая'], 'adds 1 pieces: 2085 Белый'],
    [['2085 три штуки', '2085 белая 2 штуки'], 'asks 3 pieces: 2085 Белый'],
    [['2085 чёрная 15', '2085 чёрная 50 штук'], 'adds 15 pieces: 2085 Черный'],
    // A guess without the word that made it ask is no answer.
    [['2085 чёрная не надо', '2085 чёрная надо'], 'asks 1 pieces: 2085 Черный'],
    [['2085 чёрная две штуки по 120', '2085 чёрная две штуки'], 'asks 2 pieces: 2085 Черный'],
    // Only where the first finds nothing at all the next one counts.
    [['бёдра', '1085'], 'adds 1 pieces: 1085 Белый'],
    [['9999', '1085'], 'nothing'],
    [['1085 300 штук', '1085'], 'nothing'],
    [['', ' '], 'nothing'],
  ])('%j: %s', (texts, outcome) => {
    expect(outcomeOf(texts, rows)).toBe(outcome);
  });
});
