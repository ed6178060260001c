import { beforeEach, expect, test } from 'vitest';
import {
  findCustomerListReturnSnapshot,
  findProductListReturnSnapshot,
  productListScopeKey,
  pruneProductListReturnSnapshots,
  readProductListReturnKey,
  saveCustomerListReturnSnapshot,
  saveProductListReturnSnapshot,
} from './list-return';

const storageKey = 'quillet:product-list-return';
const lifetime = 30 * 60_000;
const scope = productListScopeKey(false, null, null);

beforeEach(() => sessionStorage.clear());

const save = (returnKey: string, change: { scopeKey?: string; queryString?: string; now?: number } = {}) =>
  saveProductListReturnSnapshot({
    returnKey,
    scopeKey: scope,
    queryString: '',
    query: 'лён',
    scrollY: 480,
    now: 1_000,
    ...change,
  });
const find = (returnKey: string, now = 1_000) => findProductListReturnSnapshot(returnKey, scope, '', now);
const stored = (): { returnKey: string }[] =>
  JSON.parse(sessionStorage.getItem(storageKey) ?? '{"snapshots":[]}').snapshots;

test('a list is found as it was left, for half an hour and never before it was saved', () => {
  save('visit');
  expect(find('visit', 1_000 + lifetime)).toMatchObject({ query: 'лён', scrollY: 480 });
  expect(find('visit', 1_001 + lifetime)).toBeNull();
  expect(find('visit', 999)).toBeNull();
});

test('another address, user or store finds nothing, and a save there forgets the old ones', () => {
  save('visit', { queryString: '?q=a' });
  expect(find('visit')).toBeNull();
  expect(findProductListReturnSnapshot('visit', scope, 'q=a', 1_000)).not.toBeNull();
  save('other', { scopeKey: productListScopeKey(false, null, 'store-2') });
  expect(stored().map(({ returnKey }) => returnKey)).toEqual(['other']);
});

test('eight visits are kept, the same one only once', () => {
  for (const visit of '123456789') save(visit);
  save('3');
  expect(
    stored()
      .map(({ returnKey }) => returnKey)
      .join(''),
  ).toBe('24567893');
});

test.each<[what: string, text: string, afterSave: number]>([
  ['another version', '{"version":2,"snapshots":[]}', 1],
  ['a broken entry', '{"version":1,"snapshots":[{"returnKey":"a","scrollY":-1}]}', 1],
  ['no JSON', 'oops', 0],
])('stored by someone else: %s', (_what, text, savedCount) => {
  sessionStorage.setItem(storageKey, text);
  expect(find('a')).toBeNull();
  save('a');
  if (savedCount > 0) expect(stored()).toHaveLength(savedCount);
  else expect(sessionStorage.getItem(storageKey)).toBe(text);

  sessionStorage.setItem(storageKey, text);
  pruneProductListReturnSnapshots(scope, 1_000);
  expect(sessionStorage.getItem(storageKey)).toBeNull();
});

test('the customer list also keeps its filter and order', () => {
  const left = { query: '', filterBy: 'debt', sortBy: 'recent-activity', scrollY: 0 } as const;
  saveCustomerListReturnSnapshot({ returnKey: 'visit', scopeKey: scope, now: 1_000, ...left });
  expect(findCustomerListReturnSnapshot('visit', scope, 1_000)).toMatchObject(left);
});

test.each([
  [{ productListReturnKey: 'list' }, 'list'],
  [{ productListReturnKey: '' }, 'own'],
  [{ customerListReturnKey: 'list' }, 'own'],
  [null, 'own'],
])('an item opened with the state %o returns to the visit "%s"', (state, returnKey) => {
  expect(readProductListReturnKey('own', state)).toBe(returnKey);
});
