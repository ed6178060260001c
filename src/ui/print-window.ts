// Prints an HTML document, a receipt, through a window of its own that can't reach the app.
import { isNativeApp } from '../platform/native-shell';

export interface PrintWindowOptions {
  printDelayMs?: number;
  closeAfterPrint?: boolean;
  closeDelayMs?: number;
}

/** Why no window has opened: only a browser has pop-ups that can be allowed. */
export const printRefusal = () => (isNativeApp() ? 'inApp' : 'popupBlocked');

/** Answers false when no window could be opened; otherwise at once, before anything is printed. */
export function openPrintWindow(html: string, options: PrintWindowOptions = {}): boolean {
  const { printDelayMs = 250, closeAfterPrint = false, closeDelayMs = 500 } = options;
  // Asked for a second window, Android's web view leads the app's own to an empty page.
  if (isNativeApp()) return false;
  const printWindow = window.open('', '_blank', 'width=860,height=900');
  if (printWindow === null) return false;
  printWindow.opener = null;
  printWindow.document.open();
  printWindow.document.write(html);
  printWindow.document.close();
  // The content-security policy, which the window inherits, forbids handlers written into the page.
  const closeButton = printWindow.document.querySelector('[data-close-window]');
  closeButton?.addEventListener('click', () => printWindow.close());
  printWindow.focus();
  window.setTimeout(() => {
    if (printWindow.closed) return;
    const askedAt = performance.now();
    printWindow.print();
    if (!closeAfterPrint || !hasUserAnswered(askedAt)) return;
    window.setTimeout(() => {
      if (!printWindow.closed) printWindow.close();
    }, closeDelayMs);
  }, printDelayMs);
  return true;
}

/**
 * Whether `print()` has waited for the user: else the preview would vanish with its window. Phones never wait, though a busy
 * one takes long; a computer that doesn't wait is back at once.
 */
function hasUserAnswered(askedAt: number): boolean {
  return !matchMedia('(pointer: coarse)').matches && performance.now() - askedAt > 300;
}

/** For every text that goes into such a document, in content and in attributes alike. */
export function escapeHtml(text: string): string {
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&#39;');
}
