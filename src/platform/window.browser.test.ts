import { afterEach, expect, test, vi } from 'vitest';
import { copyTextToClipboardChecked } from './clipboard';
import { withCrossTabLock } from './locks';
import { cachePhotoUrl, getCachedPhotoUrl, revokePhotoUrls } from './photo-urls';

afterEach(() => {
  vi.restoreAllMocks();
});

test('work under one lock never overlaps, and a failure frees the lock', async () => {
  const steps: string[] = [];
  const first = withCrossTabLock('till', async () => {
    steps.push('first begins');
    await new Promise((resolve) => setTimeout(resolve, 20));
    steps.push('first fails');
    throw new Error('no change');
  });
  const second = withCrossTabLock('till', () => {
    steps.push('second');
    return 7;
  });
  await expect(first).rejects.toThrow('no change');
  expect(await second).toBe(7);
  expect(steps).toEqual(['first begins', 'first fails', 'second']);
});

test('what was done counts, also where the browser then takes the lock away', async () => {
  const request = (_name: string, work: () => unknown) => {
    work();
    return Promise.reject(new DOMException('Context is going away', 'AbortError'));
  };
  vi.spyOn(navigator, 'locks', 'get').mockReturnValue({ request } as never);
  expect(await withCrossTabLock('till', async () => 'booked')).toBe('booked');
});

test('without a lock service the work does not run', async () => {
  vi.spyOn(navigator, 'locks', 'get').mockReturnValue(undefined as never);
  const work = vi.fn();
  await expect(withCrossTabLock('till', work)).rejects.toThrow('не поддерживает безопасную межвкладочную');
  expect(work).not.toHaveBeenCalled();
});

const refusing = { writeText: () => Promise.reject(new DOMException('', 'NotAllowedError')) };

test.each([undefined, refusing])('a hidden field copies for the clipboard service %o', async (service) => {
  vi.spyOn(navigator, 'clipboard', 'get').mockReturnValue(service as never);
  const button = document.body.appendChild(document.createElement('button'));
  button.focus();
  let copied = '';
  const command = vi.spyOn(document, 'execCommand').mockImplementation(() => {
    copied = document.querySelector('textarea')?.value ?? '';
    return true;
  });
  await copyTextToClipboardChecked('Чек №5');
  expect(copied).toBe('Чек №5');
  expect(document.activeElement).toBe(button);

  command.mockReturnValue(false);
  await expect(copyTextToClipboardChecked('Чек №5')).rejects.toThrow('Clipboard copy failed');
  expect(document.querySelector('textarea')).toBeNull();
  button.remove();
});

test('a photo keeps its first address until all are revoked', async () => {
  const url = cachePhotoUrl('photo', new Blob(['first']));
  expect(cachePhotoUrl('photo', new Blob(['second']))).toBe(url);
  expect(await (await fetch(url)).text()).toBe('first');

  revokePhotoUrls();
  expect(getCachedPhotoUrl('photo')).toBeNull();
  await expect(fetch(url)).rejects.toThrow();
});
