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
  const downloads: Promise<{ name: string; bytes: Uint8Array; type: string }>[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    const file = fetch(this.href).then((response) => response.blob());
    downloads.push(
      file.then(async (blob) => ({
        name: this.download,
        bytes: new Uint8Array(await blob.arrayBuffer()),
        type: blob.type,
      })),
    );
  });
  downloadCsvFile('procurement-report-all.csv', '\uFEFFЦена;5');
  expect(await Promise.all(downloads)).toEqual([
    {
      name: 'procurement-report-all.csv',
      bytes: new Uint8Array([0xef, 0xbb, 0xbf, ...new TextEncoder().encode('Цена;5')]),
      type: 'text/csv;charset=utf-8;',
    },
  ]);
  expect(document.querySelector('a[download]')).toBeNull();
});
