// Prints an HTML document, a receipt, through a window of its own that can't reach the app.

export interface PrintWindowOptions {
  printDelayMs?: number;
  closeAfterPrint?: boolean;
  closeDelayMs?: number;
}

/** Answers false when the browser blocked the window; otherwise at once, before anything is printed. */
export function openPrintWindow(html: string, options: PrintWindowOptions = {}): boolean {
  const { printDelayMs = 250, closeAfterPrint = false, closeDelayMs = 500 } = options;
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
    printWindow.print();
    if (!closeAfterPrint) return;
    window.setTimeout(() => {
      if (!printWindow.closed) printWindow.close();
    }, closeDelayMs);
  }, printDelayMs);
  return true;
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
