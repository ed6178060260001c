export const maxApiUrlLength = 2048;

export interface HttpUrlOptions {
  allowInsecureHttp?: boolean;
}

export function parseUrlText(value: unknown): URL | null {
  if (typeof value !== 'string') return null;
  const text = value.trim();
  if (text === '' || text.length > maxApiUrlLength) return null;
  try {
    return new URL(text);
  } catch {
    return null;
  }
}

/** The address that paths are appended to: no trailing slash. */
export function normalizeBaseUrl(value: unknown, options: HttpUrlOptions = {}): string | null {
  const url = parsePlainHttpUrl(value, options);
  return url && url.origin + url.pathname.replace(/\/+$/, '');
}

export function normalizeAbsoluteUrl(value: unknown, options: HttpUrlOptions = {}): string | null {
  return parsePlainHttpUrl(value, options)?.href ?? null;
}

function parsePlainHttpUrl(value: unknown, { allowInsecureHttp = false }: HttpUrlOptions): URL | null {
  const url = parseUrlText(value);
  if (!url || url.username || url.password || url.search || url.hash) return null;
  const isAllowed = url.protocol === 'https:' || (allowInsecureHttp && url.protocol === 'http:');
  return isAllowed ? url : null;
}
