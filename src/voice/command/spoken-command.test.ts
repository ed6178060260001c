import { describe, expect, it } from 'vitest';
import { parseSpokenProductCommand, type SpokenProductCommand } from './spoken-command';

const cases: [phrase: string, expected: Partial<SpokenProductCommand>][] = [
  [
    '2085, 5 штук',
    {
      productQuery: '2085',
      quantity: 5,
      quantityUnit: 'pieces',
      quantitySource: 'explicit',
      codeCandidates: ['2085'],
    },
  ],
  [
    'код 2085, количество 5',
    { productQuery: '2085', quantity: 5, quantitySource: 'explicit', markedCodeCandidates: ['2085'] },
  ],
  [
    'футболка чёрная размер 46 две пачки',
    {
      productQuery: 'футболка чёрная 46',
      quantity: 2,
      quantityUnit: 'packs',
      quantitySource: 'explicit',
      attributes: { size: '46', color: 'черный' },
      codeCandidates: ['46'],
    },
  ],
  ['размер 46', { productQuery: '46', quantity: 1, quantitySource: 'default', attributes: { size: '46' } }],
  ['50 размер 2512', { quantity: 1, productQuery: '50 2512', attributes: { size: '50' } }],
  ['2512 размер сорок шесть две штуки', { quantity: 2, productQuery: '2512 46', attributes: { size: '46' } }],
  ['2512 размер пятьдесят две штуки', { quantity: 1, lacksNumber: true, attributes: { size: '52' } }],
  ['2512 50 размер 2 штуки', { quantity: 2, productQuery: '2512 50', attributes: { size: '50' } }],
  ['куртка xl синяя', { productQuery: 'куртка xl синяя', attributes: { size: 'xl', color: 'синий' } }],

  // How many, and how it was said
  ['2085 пару пачек', { quantity: 2, quantityUnit: 'packs' }],
  ['двадцать пять штук', { quantity: 25, quantitySource: 'explicit' }],
  ['сто двадцать пять штук', { quantity: 125, quantitySource: 'explicit' }],
  ['джинсы 32', { quantity: 32, quantitySource: 'trailing' }],
  ['пять футболок', { quantity: 5, quantitySource: 'leading' }],
  ['добавь 2085 три', { quantity: 3, quantitySource: 'trailing' }],
  ['код 12 пять', { quantity: 5, quantitySource: 'trailing', markedCodeCandidates: ['12'] }],
  ['дай пять', { productQuery: '', quantity: 5 }],
  ['2085 5 пожалуйста', { productQuery: '2085 5', quantity: 1, quantitySource: 'default' }],
  ['пятьсот', { productQuery: 'пятьсот', quantitySource: 'default' }],

  // A pack by itself is one pack, wherever it stands
  ['2085 чёрная пачка', { quantity: 1, quantityUnit: 'packs', productQuery: '2085 чёрная' }],
  ['дай пачку 3012', { quantity: 1, quantityUnit: 'packs', productQuery: '3012' }],
  ['пачку 3012', { quantity: 1, quantityUnit: 'packs' }],
  ['3012 одну пачку', { quantity: 1, quantityUnit: 'packs', productQuery: '3012' }],
  ['3000 упаковку', { quantity: 1, quantityUnit: 'packs', quantitySource: 'default', productQuery: '3000' }],
  ['150 пачку', { quantity: 1, quantityUnit: 'packs', productQuery: '150' }],
  ['пачку джинсы 32', { quantity: 1, quantityUnit: 'packs', productQuery: 'джинсы 32' }],
  [
    '2085 штуку чёрную',
    { quantity: 1, quantityUnit: 'pieces', lacksNumber: false, ambiguousCodeQuantityCandidates: [] },
  ],
  ['2512 50 штуку', { quantity: 1, quantitySource: 'default', productQuery: '2512 50' }],
  ['2085 штук', { quantity: 1, lacksNumber: true }],

  // What is no quantity, or may be several
  ['250 штук', { quantity: 1, quantitySource: 'rejected', productQuery: '' }],
  ['2,5 пачки', { quantity: 1, quantitySource: 'rejected', quantityUnit: 'packs' }],
  ['футболка триста', { quantitySource: 'rejected' }],
  ['3012 две три пачки', { quantity: 1, quantitySource: 'rejected' }],
  ['3012 две-три пачки', { quantity: 1, quantitySource: 'rejected' }],
  ['3012, 2-3 пачки', { quantity: 1, quantitySource: 'rejected' }],
  ['3012 десять пятнадцать штук', { quantity: 1, quantitySource: 'rejected' }],
  ['3012 пять, пять штук', { quantity: 1, quantitySource: 'rejected' }],
  ['3012 две три', { quantity: 1, quantitySource: 'rejected' }],
  ['3012 две тысячи штук', { quantity: 1, quantitySource: 'rejected' }],

  // Codes in words
  ['два ноль восемь пять', { productQuery: '2085', codeCandidates: ['2085'] }],
  ['2 0 8 5 чёрная', { productQuery: '2085 чёрная' }],
  [
    'две тысячи восемьдесят пять, чёрная, две пачки',
    { productQuery: '2085 чёрная', quantity: 2, quantityUnit: 'packs' },
  ],
  ['три тысячи двенадцать пять штук', { productQuery: '3012', quantity: 5, quantitySource: 'explicit' }],
  ['пять штук тысяча двести', { productQuery: '1200', quantity: 5 }],
  ['два, тысяча восемьдесят пять', { productQuery: 'два 1085', quantity: 1 }],
  ['размер 46 два ноль восемь пять', { productQuery: '46 2085', quantitySource: 'default' }],
];

describe('a spoken command', () => {
  it.each(cases)('%s', (phrase, expected) => {
    expect(parseSpokenProductCommand(phrase)).toMatchObject(expected);
  });

  it('reads a code with the quantity stuck to it in every way', () => {
    const command = parseSpokenProductCommand('20855 штук');
    expect(command).toMatchObject({ quantity: 1, quantitySource: 'default', productQuery: '20855' });
    expect(command.ambiguousCodeQuantityCandidates).toEqual([
      { code: '2085', quantity: 5, sourceToken: '20855' },
      { code: '208', quantity: 55, sourceToken: '20855' },
    ]);
    expect(command.codeCandidates).toEqual(['20855', '2085', '208']);
    expect(parseSpokenProductCommand('20855 пачек').quantityUnit).toBe('packs');
  });

  it('takes only the last digit of a dictated number for its quantity', () => {
    const { ambiguousCodeQuantityCandidates } = parseSpokenProductCommand(
      'два ноль восемь пять две три пачки',
    );
    expect(ambiguousCodeQuantityCandidates).toEqual([{ code: '20852', quantity: 3, sourceToken: '208523' }]);
  });

  it('understands silence', () => {
    expect(parseSpokenProductCommand(' ')).toMatchObject({
      productQuery: '',
      productCandidates: [],
      quantity: 1,
      quantityUnit: 'pieces',
      quantitySource: 'default',
      codeCandidates: [],
    });
  });
});
