import { afterEach, expect, test, vi } from 'vitest';
import { startFakeNativeShell } from '../../platform/fake-native-shell';

const shareText = vi.fn();
const shell = startFakeNativeShell({ NativeShare: { shareText } });
const { downloadCsvFile } = await import('./download-csv');

afterEach(() => vi.restoreAllMocks());

test('the phone, whose web view saves no files, opens its share sheet', async () => {
  shareText.mockRejectedValue(new DOMException('closed', 'AbortError'));
  downloadCsvFile('procurement-report-all.csv', '\uFEFFЦена;5');
  await expect
    .poll(() => shareText.mock.calls)
    .toEqual([[{ title: 'procurement-report-all.csv', text: '\uFEFFЦена;5' }]]);
  shell.leave();
});

test('the file has the given name and the very bytes of the text', async () => {
  const files = vi.spyOn(URL, 'createObjectURL');
  const names: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    names.push(this.download);
  });
  downloadCsvFile('procurement-report-all.csv', '\uFEFFЦена;5');
  expect(names).toEqual(['procurement-report-all.csv']);
  const [[file]] = files.mock.calls as [[Blob]];
  expect(file.type).toBe('text/csv;charset=utf-8;');
  expect(new Uint8Array(await file.arrayBuffer())).toEqual(
    new Uint8Array([0xef, 0xbb, 0xbf, ...new TextEncoder().encode('Цена;5')]),
  );
  expect(document.querySelector('a[download]')).toBeNull();
});
