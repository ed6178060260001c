import { shareText } from '../../platform/native-share';
import { isNativeApp } from '../../platform/native-shell';

/** Hands the text to the user as a file; what he does with it is not reported. */
export function downloadCsvFile(fileName: string, text: string): void {
  if (isNativeApp()) {
    // The phone's web view saves no files. Whoever closes the share sheet has changed his mind.
    shareText({ title: fileName, text }).catch(() => undefined);
    return;
  }
  const address = URL.createObjectURL(new Blob([text], { type: 'text/csv;charset=utf-8;' }));
  const link = document.createElement('a');
  link.href = address;
  link.download = fileName;
  document.body.append(link);
  link.click();
  link.remove();
  URL.revokeObjectURL(address);
}
