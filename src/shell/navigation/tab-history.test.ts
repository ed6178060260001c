import { describe, expect, test } from 'vitest';
import { initialTabHistory, popTabHistory, recordTabNavigation, type TabHistory } from './tab-history';
import { type BottomTab, bottomNavigationTabs, isBottomTabActive, tabForPath } from './tabs';

function locationOf(address: string) {
  const { pathname, search, hash } = new URL(address, 'https://app.example');
  return { pathname, search, hash };
}

/** A visit is an address; one that begins with "=" replaces the entry before it. */
function visit(visits: readonly string[], start: TabHistory = initialTabHistory('/')): TabHistory {
  return visits.reduce(
    (history, address) =>
      recordTabNavigation(history, locationOf(address.replace(/^=/, '')), '/', address.startsWith('=')),
    start,
  );
}

describe('the way back of a tab', () => {
  test.each<[story: string, visits: string[], tab: BottomTab, stack: string[]]>([
    ['opened on an item', ['/products/p1'], '/products', ['/products', '/products/p1']],
    [
      'filter typed on the root',
      ['/products', '=/products?q=a', '=/products?q=ab'],
      '/products',
      ['/products?q=ab'],
    ],
    [
      'item opened from a filtered list',
      ['/products', '=/products?q=ab', '/products/p1'],
      '/products',
      ['/products?q=ab', '/products/p1'],
    ],
    ['replaced by the root', ['/', '/settings', '=/'], '/', ['/']],
    ['root replaced by an item', ['/products', '=/products/p1'], '/products', ['/products', '/products/p1']],
    [
      'replaced by the entry below',
      ['/customers', '/customers/c1', '/customers/c2', '=/customers/c1'],
      '/customers',
      ['/customers', '/customers/c1'],
    ],
    [
      'replaced from another tab',
      ['/customers', '/customers/c1', '/', '=/customers/c2'],
      '/customers',
      ['/customers', '/customers/c1', '/customers/c2'],
    ],
    [
      'the same place again',
      ['/customers/c1', '/customers/c1'],
      '/customers',
      ['/customers', '/customers/c1'],
    ],
    ['tapped on its tab', ['/customers', '/customers/c1', '/customers'], '/customers', ['/customers']],
    [
      'screen outside the tabs',
      ['/customers', '/settings', '/settings?view=settings'],
      '/customers',
      ['/customers', '/settings', '/settings?view=settings'],
    ],
  ])('%s', (_story, visits, tab, stack) => {
    const history = visit(visits);
    expect(history.activeTab).toBe(tab);
    expect(history.stacks[tab]).toEqual(stack);
  });

  test('steps back within the tab until its root, and other tabs keep theirs', () => {
    const history = visit(['/customers/c1', '/products/p1?tab=stock']);
    const first = popTabHistory(history);
    expect(first.target).toBe('/products');
    expect(popTabHistory(first.history)).toEqual({ history: first.history, target: null });
    expect(first.history.stacks['/customers']).toEqual(['/customers', '/customers/c1']);
  });

  test('nothing new gives the same object', () => {
    const history = visit(['/products?q=a']);
    expect(visit(['=/products?q=a'], history)).toBe(history);
  });
});

test.each<[path: string, shown: BottomTab | undefined, owner: BottomTab]>([
  ['/', '/', '/'],
  ['/sales/new', '/sales/new', '/sales/new'],
  ['/products/attributes', '/products', '/products'],
  ['/purchases/x', '/products', '/products'],
  ['/purchasesX', '/products', '/customers'],
  ['/suppliers/s1', '/products', '/products'],
  ['/inventory', undefined, '/products'],
  ['/customersX', undefined, '/customers'],
  ['/settings', undefined, '/customers'],
])('%s lights %s and belongs to %s when opened from the customers', (path, shown, owner) => {
  expect(bottomNavigationTabs.find(({ root }) => isBottomTabActive(root, path))?.root).toBe(shown);
  expect(tabForPath(path, '/customers')).toBe(owner);
});
