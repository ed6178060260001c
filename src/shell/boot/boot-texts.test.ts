import { expect, test } from 'vitest';
import { bootErrorText, bootStageText, translateBootText } from './boot-texts';

test('the counting stages name their numbers in the way of the language', () => {
  const pulling = { stage: 'pulling-data', changesReceived: 12500, pagesReceived: 3 } as const;
  const applying = { stage: 'applying-data', value: 80, changesApplied: 500, changesTotal: 1000 } as const;
  expect(bootStageText('ru', pulling)).toEqual({
    label: 'Загружаем данные',
    detail: 'Получено записей: 12\u00a0500. Загружено страниц: 3.',
  });
  expect(bootStageText('uz-Latn', applying).detail).toBe('Jami 1\u00a0000 ta yozuvdan 500 tasi saqlandi.');
});

test.each([
  [null, 'boot.error.noDiagnostic'],
  ['', 'boot.error.noDiagnostic'],
  ['KeyPath searchText on object store products is not indexed', 'boot.error.localDataAfterUpdate'],
  ['UnknownError The user denied permission to access the database.', 'boot.error.blockedStorage'],
  ['SecurityError IDBFactory.open: The operation is insecure', 'boot.error.blockedStorage'],
  ['SearchText', 'boot.error.generic'],
] as const)('the diagnostic %j is explained by %s', (diagnostic, key) => {
  expect(bootErrorText('ru', diagnostic)).toBe(translateBootText('ru', key));
});
