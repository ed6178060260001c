import { afterEach, describe, expect, test, vi } from 'vitest';
import { normalizeAbsoluteUrl, normalizeBaseUrl, parseUrlText } from './http-urls';
import { isRemoteSyncEnabled, requireApiBaseUrl, setPhoneDemoEnabled } from './run-mode';

describe('addresses', () => {
  test('a base address loses its trailing slashes, a full one keeps its standard form', () => {
    expect(normalizeBaseUrl(' https://API.example.com:443/api// ')).toBe('https://api.example.com/api');
    expect(normalizeBaseUrl('https://example.com:8443/')).toBe('https://example.com:8443');
    expect(normalizeAbsoluteUrl('HTTPS://Example.com')).toBe('https://example.com/');
    expect(normalizeAbsoluteUrl('https://example.com/a b/')).toBe('https://example.com/a%20b/');
  });

  test.each([
    'http://example.com',
    'ftp://example.com',
    'https://example.com/?a=1',
    'https://example.com/#a',
    'https://user@example.com',
    'https://:secret@example.com',
    '/api',
    '  ',
    undefined,
    7,
  ])('%s is refused', (address) => {
    expect(normalizeBaseUrl(address)).toBeNull();
    expect(normalizeAbsoluteUrl(address)).toBeNull();
  });

  test('plain http has to be allowed', () => {
    expect(normalizeBaseUrl('http://localhost:3000/', { allowInsecureHttp: true })).toBe(
      'http://localhost:3000',
    );
  });

  test('the length counts without the blanks around', () => {
    const longest = `https://example.com/${'a'.repeat(2048 - 'https://example.com/'.length)}`;
    expect(parseUrlText(`  ${longest}  `)?.href).toBe(longest);
    expect(parseUrlText(`${longest}a`)).toBeNull();
  });
});

describe('run mode', () => {
  afterEach(() => {
    vi.unstubAllEnvs();
    vi.unstubAllGlobals();
  });

  test('the server is used when the build names one and the demo is off', () => {
    const entries = new Map<string, string>();
    vi.stubGlobal('localStorage', {
      getItem: (key: string) => entries.get(key) ?? null,
      setItem: (key: string, value: string) => entries.set(key, value),
      removeItem: (key: string) => entries.delete(key),
    });
    vi.stubEnv('VITE_API_BASE_URL', 'http://example.com');
    expect(isRemoteSyncEnabled()).toBe(false);
    expect(requireApiBaseUrl).toThrow('Remote sync is disabled.');

    vi.stubEnv('VITE_API_BASE_URL', 'https://example.com/');
    expect(isRemoteSyncEnabled()).toBe(true);
    expect(requireApiBaseUrl()).toBe('https://example.com');

    setPhoneDemoEnabled(true);
    expect([...entries]).toEqual([['quillet:phone-demo', '1']]);
    expect(isRemoteSyncEnabled()).toBe(false);

    setPhoneDemoEnabled(false);
    expect(entries.size).toBe(0);
    expect(isRemoteSyncEnabled()).toBe(true);
  });
});
