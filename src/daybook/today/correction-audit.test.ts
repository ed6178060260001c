import { expect, test } from 'vitest';
import { sampleCustomer, sampleId, sampleSale, sampleSaleLine } from '../../domain/commands/sample-records';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { buildCorrectionAudit, type CorrectionAuditInput } from './correction-audit';

const line = (quantity: number, price: number, changes: Partial<SaleLine> = {}) =>
  sampleSaleLine({ quantity, finalUnitPrice: price, lineTotal: quantity * price, ...changes });

function audit(changes: Partial<CorrectionAuditInput> = {}) {
  return buildCorrectionAudit({
    source: sampleSale(),
    replacement: sampleSale({ id: sampleId(20), correctsSaleId: sampleSale().id }),
    sourceLines: [line(2, 100)],
    replacementLines: [line(2, 100)],
    customers: [sampleCustomer()],
    staffProfiles: [],
    locale: 'ru',
    ...changes,
  });
}

/** Money and counts with plain blanks. */
const plain = (text: string | null) => text?.replace(/\s/g, ' ') ?? null;
const goodsEdits = (sourceLines: SaleLine[], replacementLines: SaleLine[]) =>
  audit({ sourceLines, replacementLines }).edits.map((edit) => [
    edit.kind,
    edit.label,
    plain(edit.beforeLabel),
    plain(edit.afterLabel),
    plain(edit.beforeTotalLabel),
    plain(edit.afterTotalLabel),
  ]);

test.each<[string, SaleLine[], SaleLine[], (string | null)[]]>([
  [
    'another quantity shows the quantities',
    [line(2, 100)],
    [line(3, 100)],
    ['item-changed', 'Куртка', '2 шт.', '3 шт.', '200 сум', '300 сум'],
  ],
  [
    'another price shows the prices',
    [line(2, 100)],
    [line(2, 90)],
    ['item-changed', 'Куртка', 'по 100 сум', 'по 90 сум', '200 сум', '180 сум'],
  ],
  [
    'both changed shows both',
    [line(2, 100)],
    [line(3, 90)],
    ['item-changed', 'Куртка', '2 шт. по 100 сум', '3 шт. по 90 сум', '200 сум', '270 сум'],
  ],
  [
    'two prices made one',
    [line(1, 120), line(1, 100)],
    [line(2, 110)],
    ['item-changed', 'Куртка', '1 шт. × 100 сум + 1 шт. × 120 сум', 'по 110 сум', '220 сум', '220 сум'],
  ],
  [
    'the same prices for other shares of the goods',
    [line(1, 100), line(2, 120)],
    [line(2, 100), line(1, 120)],
    [
      'item-changed',
      'Куртка',
      '1 шт. × 100 сум + 2 шт. × 120 сум',
      '2 шт. × 100 сум + 1 шт. × 120 сум',
      '340 сум',
      '320 сум',
    ],
  ],
  [
    'a colour note of its own is an item of its own',
    [line(2, 100)],
    [line(2, 100), line(1, 100, { colorNote: ' синий ' })],
    ['item-added', 'Куртка (синий)', null, '1 шт. по 100 сум', null, '100 сум'],
  ],
  [
    'an item that is gone',
    [line(2, 100), line(1, 50, { variantId: sampleId(30), itemLabel: 'Шарф' })],
    [line(2, 100)],
    ['item-removed', 'Шарф', '1 шт. по 50 сум', null, '50 сум', null],
  ],
])('%s', (_name, before, after, edit) => {
  expect(goodsEdits(before, after)).toEqual([edit]);
});

test('lines that were only split otherwise, and blanks around a note, change nothing', () => {
  const same = audit({
    source: sampleSale({ note: 'до вечера', subtotal: 90_000 }),
    replacement: sampleSale({ id: sampleId(20), note: ' до вечера ' }),
    sourceLines: [line(3, 100, { colorNote: 'синий' })],
    replacementLines: [line(1, 100, { colorNote: ' синий' }), line(2, 100, { colorNote: 'синий' })],
  });
  expect(same).toMatchObject({ editCountLabel: 'Без изменений', edits: [], totalChanges: [] });
});

test('every field of the sale that differs is told before and after', () => {
  const replaced: Partial<Sale> = {
    id: sampleId(20),
    customerId: null,
    saleType: 'retail',
    dayKey: '2026-12-21',
    subtotal: 100_000,
    note: 'до вечера',
    paidTotal: 60_000,
    debtRemaining: 35_000,
  };
  const { edits, totalChanges, editCountLabel } = audit({ replacement: sampleSale(replaced) });
  expect(editCountLabel).toBe('5 правок');
  expect(
    edits.map(({ label, beforeLabel, afterLabel }) => [label, plain(beforeLabel), plain(afterLabel)]),
  ).toEqual([
    ['Клиент', 'Азиз', 'Без клиента'],
    ['Тип продажи', 'Опт', 'Розница'],
    ['Дата операции', '22.12.2026', '21.12.2026'],
    ['Скидка', '0 сум', '5 000 сум'],
    ['Комментарий', 'Без комментария', 'до вечера'],
  ]);
  expect(
    totalChanges.map(({ label, beforeLabel, afterLabel }) => [label, plain(beforeLabel), plain(afterLabel)]),
  ).toEqual([
    ['Оплачено', '0 сум', '60 000 сум'],
    ['Долг', '95 000 сум', '35 000 сум'],
  ]);
});

test('who made the sale before is told only when it is known', () => {
  const author = {
    finalizedByUserId: sampleId(7),
    finalizedByUsername: 'kamola',
    finalizedByRole: 'seller',
  } as const;
  expect(audit().sourceFinalizerLabel).toBeNull();
  expect(
    audit({
      source: sampleSale(author),
      staffProfiles: [
        { membershipId: sampleId(8), userId: sampleId(7), displayName: 'Камола', updatedAt: 1 },
      ],
    }).sourceFinalizerLabel,
  ).toBe('Камола · продавец');
});
