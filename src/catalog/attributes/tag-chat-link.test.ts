import { expect, test } from 'vitest';
import { buildTagChatLink, readTagChatProductId, tagChatReturnTarget } from './tag-chat-link';

const productPage = { pathname: '/products/a%2Fb', search: '', state: null };

test('the link names the product and the way back', () => {
  const from = { pathname: '/products/attributes', search: '?x=1', state: { key: 1 } };
  const { to, state } = buildTagChatLink('a&b', from);
  const url = new URL(to, 'https://shop.test');
  expect(url.pathname).toBe('/products/attributes');
  expect(readTagChatProductId(url.searchParams)).toBe('a&b');
  expect(tagChatReturnTarget(state, 'a&b')).toEqual(from);
});

test.each([[null], ['text'], [{ returnTo: { pathname: '/customers/1' } }], [{ returnTo: { pathname: 7 } }]])(
  'from %j the way back is the product',
  (routerState) => {
    expect(tagChatReturnTarget(routerState, 'a/b')).toEqual(productPage);
  },
);

test('a way back may name a path alone, and a link no product', () => {
  const routerState = { returnTo: { pathname: '/products/1', search: 5 } };
  expect(tagChatReturnTarget(routerState, '1')).toEqual({ pathname: '/products/1', search: '', state: null });
  expect(readTagChatProductId(new URLSearchParams('product='))).toBeNull();
});
