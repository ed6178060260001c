import { describe, expect, test } from 'vitest';
import { z } from 'zod';
import {
  addSchemaIssue,
  extractSchemaIssues,
  formatSchemaIssueMessage,
  type SchemaIssueCode,
} from './schema-issues';
import { localizedValidationMessage, TranslatedError, validationErrorText } from './validation-texts';

const genericRu = 'Данные заполнены некорректно. Проверьте поля и повторите действие.';

/** The error of a record whose second line breaks the given rules, in this order. */
function errorWith(...codes: SchemaIssueCode[]): unknown {
  const line = z.object({ id: z.string() }).superRefine((_line, context) => {
    for (const code of codes) addSchemaIssue(context, code, ['to'], { limit: 10_000 });
  });
  const draft = z.object({ lines: z.tuple([z.unknown(), line]) });
  return draft.safeParse({ lines: [{}, { id: 'a' }] }).error;
}

/** The error of a record whose list has room for two. */
const errorOfFull = (list: string) =>
  z.object({ [list]: z.array(z.number()).max(2) }).safeParse({ [list]: [1, 2, 3] }).error;

test('a raised issue is read back with its code, parameters and whole path', () => {
  expect(extractSchemaIssues(errorWith('warehouseMap.capacityExceeded'))).toEqual([
    {
      code: 'warehouseMap.capacityExceeded',
      message: 'Warehouse map cannot contain more than 10000 product placements.',
      parameters: { limit: 10_000 },
      path: ['lines', 1, 'to'],
      presentation: 'operator',
    },
  ]);
});

test('issues of unknown codes and other errors are passed over', () => {
  const foreign = z.unknown().superRefine((_value, context) => {
    context.addIssue({ code: 'custom', params: { quilletSchemaIssueCode: 'toString' } });
    context.addIssue({ code: 'custom', message: 'Без кода' });
  });
  expect(extractSchemaIssues(foreign.safeParse(1).error)).toEqual([]);
  expect(extractSchemaIssues(new Error('Нет сети'))).toEqual([]);
});

test('a message without its parameter keeps the placeholder', () => {
  expect(formatSchemaIssueMessage('warehouseMap.capacityExceeded')).toContain('{limit}');
});

describe('what the user reads', () => {
  test.each([
    [
      'the first mistake that he can correct',
      errorWith(
        'transferDraft.incompleteCompleter',
        'transferDraft.pickedExceedsPlanned',
        'transferDraft.sameLocation',
      ),
      'Собранное количество не может быть больше планового.',
    ],
    [
      'how many rows there is room for',
      errorOfFull('lines'),
      'Слишком много строк: помещается не больше 2. Остальные внесите отдельно.',
    ],
    ['no limit of a list that he has not typed', errorOfFull('stockMovements'), genericRu],
    [
      'a text with its number',
      errorWith('warehouseMap.capacityExceeded'),
      'На карте склада нельзя разместить больше 10000 товарных позиций.',
    ],
    ['no diagnosis', errorWith('sale.selfCorrection'), genericRu],
    ['no technical field message', z.object({ id: z.string() }).safeParse({}).error, genericRu],
    ['nothing of this catalogue for another failure', new Error('Нет сети'), null],
  ])('%s', (_name, error, text) => {
    expect(validationErrorText(error, 'ru')).toBe(text);
  });

  test('a failure is told in the language of the reader', () => {
    const refusal = new Error('Выбранный магазин недоступен.');
    expect(localizedValidationMessage(refusal, 'ru', 'Запасной')).toBe('Выбранный магазин недоступен.');
    expect(localizedValidationMessage(refusal, 'uz-Latn', 'Zaxira')).toBe('Zaxira');
    for (const message of ['', 'Database has been closed']) {
      expect(localizedValidationMessage(new Error(message), 'ru', 'Запасной')).toBe('Запасной');
    }
    const inBoth = new TranslatedError((locale) => (locale === 'ru' ? 'Уже записано.' : 'Yozilgan.'));
    expect(localizedValidationMessage(inBoth, 'uz-Latn', 'Zaxira')).toBe('Yozilgan.');
    expect(localizedValidationMessage(errorWith('transferDraft.sameLocation'), 'uz-Latn', 'Zaxira')).toBe(
      'Koʻchirish qatorining manba va manzil joylari farq qilishi kerak.',
    );
  });

  test('an error thrown by parsing is recognised like one of safe parsing', () => {
    let thrown: unknown;
    try {
      z.string().parse(1);
    } catch (error) {
      thrown = error;
    }
    expect(validationErrorText(thrown, 'ru')).toBe(genericRu);
  });
});
