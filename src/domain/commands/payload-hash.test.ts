import { describe, expect, it } from 'vitest';
import { type JsonValue, toCanonicalJson } from './canonical-json';
import { hashCanonicalJson, hashCommandPayload } from './payload-hash';

const id = '11111111-1111-4111-8111-111111111111';

describe('canonical JSON', () => {
  it.each<[string, JsonValue, string]>([
    [
      'members at every depth, lists in their order',
      { b: 1, a: [{ d: 2, c: 3 }] },
      '{"a":[{"c":3,"d":2}],"b":1}',
    ],
    ['whole-number keys first, in numeric order', { b: 1, '10': 2, '9': 3 }, '{"9":3,"10":2,"b":1}'],
    ['keys by code unit, capitals first', { a: 1, B: 2, я: 3, _: 4 }, '{"B":2,"_":4,"a":1,"я":3}'],
    ['absent members left out, null ones written', { a: undefined, b: null }, '{"b":null}'],
    [
      'a key that names a built-in member',
      JSON.parse('{"b":1,"__proto__":{"d":1,"c":2}}'),
      '{"__proto__":{"c":2,"d":1},"b":1}',
    ],
    ['escapes', '"\\\n\u0001/\u007fЯ\ud800', '"\\"\\\\\\n\\u0001/\u007fЯ\\ud800"'],
  ])('writes %s', (_name, value, text) => {
    expect(toCanonicalJson(value)).toBe(text);
  });
});

describe('payload hash', () => {
  it.each([
    ['abc', '2fcd7924d0cabeb9'],
    ['сум', '427080593cc2868b'],
  ])('digests the text %s', (text, hash) => {
    expect(hashCanonicalJson(text)).toBe(hash);
  });

  it.each([
    ['expense.delete', { expenseId: id }, 'e3de646edc0c2d2e'],
    ['location.delete', { locationId: id, deletedAt: 1_736_000_000_000 }, 'd6bbb4e11ea7388b'],
    [
      'location.delete',
      { locationId: id, deletedAt: 1_736_000_000_000, mapLevelIds: [] },
      '57e5fb43f5220d3b',
    ],
  ] as const)('digests a command "%s" as the server does', (type, payload, hash) => {
    expect(hashCommandPayload({ type, payload })).toBe(hash);
    expect(hashCommandPayload({ type, payload, baseUpdatedAt: null })).toBe(hash);
    expect(hashCommandPayload({ type, payload, baseUpdatedAt: 1 })).not.toBe(hash);
  });
});
