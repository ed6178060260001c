import { expect, test } from 'vitest';
import { buildDraftReceiptHtml, type DraftReceipt } from './draft-receipt';
import { sampleViewLine } from './sample-checkout';

/** The page as it is read: its texts one after another. */
function readReceipt(fields: Partial<DraftReceipt> = {}): string {
  const html = buildDraftReceiptHtml({
    locale: 'ru',
    saleType: 'wholesale',
    dayKey: '2026-12-22',
    customerLabel: null,
    note: ' ',
    itemCountLabel: '2 шт.',
    lines: [sampleViewLine({ finalUnitPrice: 5000, colorNote: 'с красным' })],
    subtotalLabel: '10 000 сум',
    discountLabel: null,
    totalLabel: '10 000 сум',
    ...fields,
  });
  return html
    .slice(html.indexOf('<body>'))
    .replace(/(<[^>]*>\s*)+/g, '|')
    .replaceAll('\u00a0', ' ');
}

test('a draft says what it holds and that it is no sale yet', () => {
  const text = readReceipt();
  expect(text).toContain('|Черновик продажи от 22.12.2026|');
  expect(text).toContain('|Черновик — операция ещё не оформлена.|');
  expect(text).toContain('|Тип|Опт|Клиент|Без клиента|Количество|2 шт.|Заметка|Нет|');
  expect(text).toContain('|2512 Классик / Чёрный (с красным)|2 шт.|5 000 сум|10 000 сум|');
  expect(text).toContain('|Подытог|10 000 сум|Итого|10 000 сум|');
});

test('a return with a discount line', () => {
  const text = readReceipt({ saleType: 'return', discountLabel: '500 сум', totalLabel: '9 500 сум' });
  expect(text).toContain('|Черновик возврата от 22.12.2026|');
  expect(text).toContain('|Тип|Возврат|');
  expect(text).toContain('|Подытог|10 000 сум|Скидка|- 500 сум|Итого|9 500 сум|');
});

test('what people typed can not change the page', () => {
  const typed = '"><script>alert(1)</script>\'&';
  const text = readReceipt({
    customerLabel: typed,
    note: typed,
    lines: [sampleViewLine({ itemLabel: typed, colorNote: typed, quantityLabel: typed })],
  });
  const escaped = '&quot;&gt;&lt;script&gt;alert(1)&lt;/script&gt;&#39;&amp;';
  expect(text.split(escaped)).toHaveLength(6);
});
