/*
 * Checks in a real browser that a printed or displayed receipt keeps its long sums on one line and
 * does not overflow sideways. receiptOf builds a receipt with sums in the millions and billions,
 * openAt lays it out in a frame of the tested width, and tornSums reports the numbers that wrap.
 * Each width runs through all interface languages, for a wholesale sale and a return alike. The
 * media type must be set before the page is opened and measured, because print styles alter the
 * layout.
 */
import { afterEach, expect, test } from 'vitest';
import { cdp } from 'vitest/browser';
import { buildStaffNameDirectory } from '../../../accounting/ledger/finalizer';
import { periodRangeForPreset } from '../../../accounting/report/report-periods';
import { buildSalesHistoryRows } from '../../../accounting/report/sales-history-rows';
import { samplePayment, sampleSale, sampleSaleLine } from '../../../domain/commands/sample-records';
import { supportedUiLocales, type UiLocale } from '../../../domain/text/translate';
import { buildSaleReceiptHtml } from './sale-receipt-html';

/**
 * Goes through the Chrome DevTools protocol, so it needs a browser that speaks it; an empty media
 * string ends the emulation.
 */
const showAs = (media: 'print' | '') => cdp().send('Emulation.setEmulatedMedia', { media });
// Runs after a failed test too, so print emulation doesn't leak into whatever runs next.
afterEach(() => showAs(''));

function receiptOf(saleType: 'wholesale' | 'return', locale: UiLocale): string {
  // The figures agree with each other: 1 260 425 000 less a discount of 425 000 is 1 260 000 000,
  // and less the payment of 1 994 500 leaves the debt of 1 258 005 500.
  const [total, price] = [1_260_425_000, 69_500];
  const sale = sampleSale({
    saleType,
    subtotal: total,
    total: total - 425_000,
    debtRemaining: 1_258_005_500,
  });
  // The two lines built with this add up to the subtotal: 150 × 69 500 is 10 425 000, and a single
  // piece at 1 250 000 000 makes up the rest.
  const lineOf = (quantity: number, finalUnitPrice: number) =>
    sampleSaleLine({ quantity, finalUnitPrice, lineTotal: quantity * finalUnitPrice });
  const [row] = buildSalesHistoryRows({
    range: periodRangeForPreset('all', '2026-12-31'),
    sales: [sale],
    saleLines: [lineOf(150, price), lineOf(1, total - 150 * price)],
    payments: [samplePayment({ saleId: sale.id, kind: 'sale-time', method: 'card', amount: 1_994_500 })],
    customers: [],
    staffNames: buildStaffNameDirectory([]),
    locale,
    paymentMethodLabels: { card: 'Карта Узкард, терминал 2' },
  });
  if (!row) throw new Error('The period has no such sale.');
  return buildSaleReceiptHtml(locale, row);
}

function openAt(width: string, html: string): Document {
  // A frame has a viewport of its own, so the receipt is laid out at the tested width whatever the
  // size of the test page.
  const frame = document.body.appendChild(document.createElement('iframe'));
  frame.style.cssText = `position: fixed; width: ${width}; height: 800px; border: 0`;
  const page = frame.contentDocument as Document;
  page.write(html);
  page.close();
  return page;
}

/** Sums whose digits stand on more than one line. */
function tornSums(page: Document): string[] {
  const texts = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT);
  const torn: string[] = [];
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    // Matches only numbers with at least one further group of three digits, such as "1 994 500"; a
    // plain "150" is passed over. The \s also accepts no-break spaces.
    for (const { index, 0: sum } of text.data.matchAll(/\d+(?:\s\d{3})+/g)) {
      const place = page.createRange();
      place.setStart(text, index);
      place.setEnd(text, index + sum.length);
      // A range that wraps yields a rectangle for each line, so more than one distinct top means
      // the sum is broken.
      if (new Set([...place.getClientRects()].map(({ top }) => top)).size > 1) torn.push(sum);
    }
  }
  return torn;
}

test.each([
  ['a roll of 80 mm', '80mm', 'print'],
  ['what a printer reaches of it', '72mm', 'print'],
  ['a roll of 58 mm', '58mm', 'print'],
  ['what a printer reaches of that', '48mm', 'print'],
  ['a small phone', '360px', ''],
] as const)('no sum is torn apart on %s, and nothing leaves it', async (_, width, media) => {
  await showAs(media);
  for (const locale of supportedUiLocales) {
    for (const saleType of ['wholesale', 'return'] as const) {
      const page = openAt(width, receiptOf(saleType, locale));
      // Shows that the long payment text really is on the page; without it the check for torn sums
      // would also pass on an empty receipt.
      expect(page.body.textContent).toMatch(/терминал 2 · 1\s994\s500/);
      expect(tornSums(page)).toEqual([]);
      expect(page.documentElement.scrollWidth).toBeLessThanOrEqual(page.documentElement.clientWidth);
    }
  }
});
