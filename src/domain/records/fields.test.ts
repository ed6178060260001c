import { describe, expect, it } from 'vitest';
import { z } from 'zod';
import {
  dayKeySchema,
  emailSchema,
  int32Schema,
  limitCombinedCollectionSize,
  limitRecordKeyCount,
  moneySchema,
  optionalTextSchema,
  record,
  rejectDuplicateIdentifiers,
  rejectIdentifiersInBothCollections,
  signedQuantitySchema,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';

const uuid = '6F9619FF-8B86-D011-B42D-00C04FC964FF';

describe('field kinds', () => {
  it.each([
    ['UUID with spaces around it', uuidSchema, ` ${uuid} `, uuid],
    ['text with a no-break space and a byte order mark', trimmedText(4), '\u00a0ab c\ufeff', 'ab c'],
    ['text that fits only once trimmed', trimmedText(3), '  abc  ', 'abc'],
    ['absent text', optionalTextSchema, null, null],
    ['lowest Int32', int32Schema, -2_147_483_648, -2_147_483_648],
    ['largest safe amount', moneySchema, Number.MAX_SAFE_INTEGER, Number.MAX_SAFE_INTEGER],
    ['leap day', dayKeySchema, '2000-02-29', '2000-02-29'],
    ['e-mail address', emailSchema, ' sotuvchi@example.uz ', 'sotuvchi@example.uz'],
  ])('take a %s', (_name, schema: z.ZodType, value, expected) => {
    expect(schema.parse(value)).toBe(expected);
  });

  it.each([
    ['UUID without hyphens', uuidSchema, uuid.replaceAll('-', '')],
    ['UUID with something after it', uuidSchema, `${uuid}\nx`],
    ['blank text', optionalTextSchema, '   '],
    ['text that is too long', trimmedText(3), 'abcd'],
    ['quantity that cannot be negated', signedQuantitySchema, -2_147_483_648],
    ['fraction', moneySchema, 1.5],
    ['amount that doubles cannot tell from its neighbour', moneySchema, Number.MAX_SAFE_INTEGER + 1],
    ['infinite time', timestampSchema, Number.POSITIVE_INFINITY],
    ['number written as text', moneySchema, '5'],
    ['leap day of a common year', dayKeySchema, '2023-02-29'],
    ['leap day of a common century', dayKeySchema, '2100-02-29'],
    ['thirteenth month', dayKeySchema, '2026-13-01'],
    ['year zero', dayKeySchema, '0000-01-01'],
    ['day with a space before it', dayKeySchema, ' 2026-12-22'],
    ['one-digit month', dayKeySchema, '2026-1-22'],
    ['text that is no address', emailSchema, 'sotuvchi'],
  ])('refuse a %s', (_name, schema: z.ZodType, value) => {
    expect(schema.safeParse(value).success).toBe(false);
  });
});

it('keeps what a newer client wrote, in nested records too', () => {
  const schema = record(() => ({
    id: uuidSchema,
    lines: z.array(record(() => ({ quantity: int32Schema }))),
  }));
  const stored = { id: uuid, lines: [{ quantity: 1, gift: true }], loyalty: { points: 5 } };
  expect(schema.parse(stored)).toEqual(stored);
});

describe('collection rules', () => {
  const issuesOf = (rule: (context: z.RefinementCtx) => void) =>
    z
      .unknown()
      .superRefine((_value, context) => rule(context))
      .safeParse(null)
      .error?.issues.map(({ path, message }) => [path.join('.'), message]) ?? [];
  const idOf = (item: { id?: string | null }) => item.id;

  it('report repeated identifiers once, and never items without one', () => {
    const repeated = [{ id: 'a' }, { id: 'a' }, { id: 'b' }, { id: 'b' }, { id: 'a' }];
    const unnamed = [{ id: null }, { id: null }, {}, {}, { id: 'a' }];
    expect(issuesOf((context) => rejectDuplicateIdentifiers(context, repeated, idOf, ['lines']))).toEqual([
      ['lines', 'Duplicate identifiers are not allowed.'],
    ]);
    expect(issuesOf((context) => rejectDuplicateIdentifiers(context, unnamed, idOf, ['lines']))).toEqual([]);
  });

  it.each([
    ['shared', [{ id: 'b' }, { id: 'a' }], 1],
    ['different', [{ id: 'b' }], 0],
    ['missing', [{ id: null }, {}], 0],
  ])('find identifiers in both collections: %s', (_name, second, count) => {
    const issues = issuesOf((context) =>
      rejectIdentifiersInBothCollections({
        context,
        first: [{ id: 'a' }, { id: null }, {}],
        firstKeyOf: idOf,
        second,
        secondKeyOf: idOf,
        path: ['deletedIds'],
      }),
    );
    expect(issues).toEqual(
      Array(count).fill(['deletedIds', 'The same identifier cannot appear in both collections.']),
    );
  });

  it('count collections together', () => {
    const listOf = (length: number) => Array.from({ length });
    const check = (last: number) =>
      issuesOf((context) =>
        limitCombinedCollectionSize(context, 500, ['lines'], [listOf(250), listOf(last)]),
      );
    expect(check(250)).toEqual([]);
    expect(check(251)).toEqual([['lines', 'Combined collection size cannot exceed 500.']]);
  });

  it('count the keys of an object', () => {
    const check = (limit: number) =>
      issuesOf((context) => limitRecordKeyCount(context, { a: 1, b: 2 }, limit, ['baseTimes']));
    expect(check(2)).toEqual([]);
    expect(check(1)).toEqual([['baseTimes', 'Record cannot contain more than 1 keys.']]);
  });
});
