import { z } from 'zod';

export const tagChatRoutePath = '/products/attributes';
const productParameter = 'product';

/** Where the chat leads back to. */
export interface ReturnLocation {
  pathname: string;
  search: string;
  state: unknown;
}

/** The history may hold anything, and only screens of the products are a way back. */
const returnStateSchema = z.object({
  returnTo: z.object({
    pathname: z.string().startsWith('/products/'),
    search: z.string().catch(''),
    state: z.unknown(),
  }),
});

export function buildTagChatLink(productId: string, returnTo: ReturnLocation) {
  const query = new URLSearchParams({ [productParameter]: productId });
  return { to: `${tagChatRoutePath}?${query}`, state: { returnTo } };
}

/** Null when the chat goes through the queue. */
export function readTagChatProductId(query: URLSearchParams): string | null {
  return query.get(productParameter) || null;
}

export function tagChatReturnTarget(routerState: unknown, productId: string): ReturnLocation {
  const { data } = returnStateSchema.safeParse(routerState);
  return data
    ? { ...data.returnTo, state: data.returnTo.state ?? null }
    : { pathname: `/products/${encodeURIComponent(productId)}`, search: '', state: null };
}
