import { expect, test } from 'vitest';
import { emptyHiddenTagOptions, maxTagOptionsPerGroup } from '../../domain/records/app-settings';
import { copyProductAttributes } from '../../domain/records/product-attributes';
import { toggleHiddenTagOption } from './hidden-tag-options';
import { type AttributeValueRef, removeProductAttributeValue } from './product-attributes';

const product = copyProductAttributes({
  seasons: ['winter', 'summer'],
  garmentType: 'pants',
  sizeRuns: ['42–56'],
  tags: ['cut:трубы', 'details:карман', 'details:пояс', 'sizeGroup:рост 170', 'Новинка'],
  tagsConfirmedAt: 5,
});

test.each<[AttributeValueRef, Partial<typeof product>]>([
  [{ group: 'season', value: 'winter' }, { seasons: ['summer'] }],
  [{ group: 'garmentType', value: 'jeans' }, { garmentType: null }],
  [
    { group: 'size', value: '42–56' },
    { sizeRuns: [], tags: ['cut:трубы', 'details:карман', 'details:пояс', 'Новинка'] },
  ],
  [{ group: 'size', value: '58–62' }, {}],
  [
    { group: 'details', value: 'карман' },
    { tags: ['cut:трубы', 'details:пояс', 'sizeGroup:рост 170', 'Новинка'] },
  ],
  [
    { group: 'cut', value: 'клёш' },
    { tags: ['details:карман', 'details:пояс', 'sizeGroup:рост 170', 'Новинка'] },
  ],
  [
    { group: 'other', value: 'Новинка' },
    { tags: ['cut:трубы', 'details:карман', 'details:пояс', 'sizeGroup:рост 170'] },
  ],
])('removing %j changes %j', (removed, changes) => {
  const before = structuredClone(product);
  expect(removeProductAttributeValue(product, removed)).toEqual({ ...product, ...changes });
  expect(product).toEqual(before);
});

test('a product left without a season is no longer confirmed', () => {
  const ofOneSeason = { ...product, seasons: ['summer' as const] };
  const removed = removeProductAttributeValue(ofOneSeason, { group: 'season', value: 'summer' });
  expect(removed).toMatchObject({ seasons: [], tagsConfirmedAt: null });
});

test('of the hidden options those hidden longest ago fall out', () => {
  const hide = (options: ReturnType<typeof emptyHiddenTagOptions>, value: string) =>
    toggleHiddenTagOption(options, { group: 'cut', value, hidden: true });
  const values = Array.from({ length: maxTagOptionsPerGroup }, (_, index) => `фасон ${index}`);
  const full = values.reduce(hide, emptyHiddenTagOptions());

  expect(hide(full, 'фасон 0').cut).toEqual([...values.slice(1), 'фасон 0']);
  expect(hide(full, 'новый').cut).toEqual([...values.slice(1), 'новый']);
  expect(toggleHiddenTagOption(full, { group: 'cut', value: 'фасон 0', hidden: false })).toEqual({
    ...emptyHiddenTagOptions(),
    cut: values.slice(1),
  });
});
