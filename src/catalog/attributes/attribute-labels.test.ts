import { expect, test } from 'vitest';
import { attributeValuesLabel } from './attribute-labels';
import type { AttributeGroup } from './product-attributes';
import { translateProductAttributesText } from './product-attributes-texts';

test.each<[AttributeGroup, string[], string, string]>([
  ['season', ['winter', 'summer'], 'зима и лето', 'qish va yoz'],
  ['season', ['winter', 'demi', 'summer'], 'зима, демисезон, лето', 'qish, bahor-kuz, yoz'],
  ['season', ['all-season'], 'всесезон', 'har mavsum'],
  ['season', ['toString'], 'toString', 'toString'],
  ['garmentType', ['tracksuit'], 'спортивный костюм', 'sport kostyumi'],
  ['cut', ['трубы'], 'трубы', 'трубы'],
  ['size', ['42–56', '58–62'], '42–56, 58–62', '42–56, 58–62'],
  ['details', [], 'не указано', 'koʻrsatilmagan'],
])('%s %j reads %s, %s', (group, values, russian, uzbek) => {
  expect(
    attributeValuesLabel((...text) => translateProductAttributesText('ru', ...text), group, values),
  ).toBe(russian);
  expect(
    attributeValuesLabel((...text) => translateProductAttributesText('uz-Latn', ...text), group, values),
  ).toBe(uzbek);
});
