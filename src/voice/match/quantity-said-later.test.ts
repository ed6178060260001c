import { expect, test } from 'vitest';
import { sampleVoiceRows } from '../sample-rows';
import { addQuantitySaidLater } from './quantity-said-later';
import { decideVoiceAlternatives } from './voice-alternatives';
import { buildVoiceCatalogOptions } from './voice-catalog';

const options = buildVoiceCatalogOptions(sampleVoiceRows);

test.each([
  ['3012', 'пять штук', '5 pieces'],
  ['3012', 'пять', '5 pieces'],
  ['3012', '5', '5 pieces'],
  ['2085 чёрная', 'две пачки', '2 packs'],
  ['тридцать двенадцать', 'пять пожалуйста', null],
  ['тридцать двенадцать', 'ещё пять штук', '5 pieces'],
  ['3012', 'пачку', '1 packs'],
  // In pieces, after packs of unknown size
  ['3012 две пачки', 'пять штук', '5 pieces'],
  // No quantity, or none that can be
  ['3012', 'спасибо', null],
  ['3012', 'штук', null],
  ['3012', '300 штук', null],
  // Other goods, and a size
  ['3012', '2086 пять штук', null],
  ['3012', '150', null],
  ['3012', 'белых пять', null],
  ['3012', '32', null],
])('«%s», then «%s»: %s', (first, next, quantity) => {
  const decision = decideVoiceAlternatives([first], options);
  const { topMatch } = decision;
  const whole = topMatch && addQuantitySaidLater(topMatch, decision, next);
  expect(whole && `${whole.quantity} ${whole.command.quantityUnit}`).toBe(quantity);
});
