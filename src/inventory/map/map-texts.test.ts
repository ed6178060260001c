import { expect, test } from 'vitest';
import { deleteMapRow } from './map-layout';
import { createMapLevel } from './map-level';
import { deferredMapText, formatPlaceCount, fullCoordinateLabel, mapErrorText } from './map-texts';

test.each([
  [1, '1 место'],
  [3, '3 места'],
  [12, '12 мест'],
  [21, '21 место'],
])('%i counts as «%s»', (count, text) => {
  expect(formatPlaceCount(count, 'ru')).toBe(text);
  expect(formatPlaceCount(count, 'uz-Latn')).toBe(`${count} joy`);
});

test('places are counted from one, and a text already on the screen follows the language', () => {
  const place = { row: 2, column: 4 };
  const deleted = deferredMapText('warehouseMap.undo.cellDeleted', (locale) => ({
    coordinate: fullCoordinateLabel(place, locale),
  }));
  expect(deleted('ru')).toBe('Ряд 3 · место 5 удалена.');
  expect(deleted('uz-Latn')).toBe('3-qator · 5-joy oʻchirildi.');
});

test('a refusal says why, in the language of the reader', () => {
  const onlyRow = createMapLevel({ locationId: '00000000-0000-4000-8000-000000000002', rows: 1 });
  let refusal: unknown;
  try {
    deleteMapRow(onlyRow, 0);
  } catch (error) {
    refusal = error;
  }
  expect(mapErrorText(refusal, 'ru', 'warehouseMap.error.deleteRow')).toBe(
    'Нельзя удалить последний ряд карты.',
  );
  expect(mapErrorText(refusal, 'uz-Latn', 'warehouseMap.error.deleteRow')).toBe(
    'Xaritaning oxirgi qolgan qatorini oʻchirib boʻlmaydi.',
  );
});
