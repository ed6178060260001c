import { expect, test } from 'vitest';
import { sampleProduct, sampleSaleLine, sampleVariant } from '../../domain/commands/sample-records';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { testId } from '../../store/test-device';
import { sale } from '../accounting-fixtures';
import { findAnonymousDuplicateSales, findDuplicateFinalizedSale } from '../finalize/duplicate-sales';
import { isStaleDraftDay, mergeVariantIntoDraft, newSaleDraft, recomputeDraftLine } from './draft-rules';

const noon = (day: number) => Date.UTC(2026, 11, day, 7);
const variant = sampleVariant({ defaultWholesalePrice: 100, defaultRetailPrice: 120 });

function addTo(draft: SaleDraft, pick: Parameters<typeof mergeVariantIntoDraft>[0]['pick'] = {}): SaleDraft {
  return mergeVariantIntoDraft({ draft, variant, product: sampleProduct(), pick, now: 2 });
}

test('the same goods go into one line, which keeps the price agreed for it', () => {
  const first = addTo(newSaleDraft('wholesale', null, 1), { colorNote: ' тёмно  синий ', quantity: 2 });
  const cheaper = {
    ...first,
    lines: first.lines.map((line) => recomputeDraftLine(line, { finalUnitPrice: 90 })),
  };
  const again = addTo(cheaper, { colorNote: 'тёмно синий' });
  const apart = addTo(addTo(again), { colorNote: 'тёмно синий', forceNewLine: true });
  expect(apart.lines.map((line) => [line.quantity, line.unitDiscount, line.lineTotal])).toEqual([
    [3, 10, 270],
    [1, 0, 100],
    [1, 0, 100],
  ]);
  expect(apart).toMatchObject({ total: 470, debtRemaining: 470, paidTotal: 0 });
});

test('retail has its own price, and a price above the usual one is no discount', () => {
  const [line] = addTo(newSaleDraft('retail', null, 1)).lines;
  expect(line?.finalUnitPrice).toBe(120);
  expect(line && recomputeDraftLine(line, { finalUnitPrice: 150 })).toMatchObject({
    unitDiscount: 0,
    lineTotal: 150,
  });
  expect(addTo(newSaleDraft('return', null, 1)).lines[0]?.finalUnitPrice).toBe(100);
});

test.each<{ name: string; draft: Partial<SaleDraft>; manualDay?: string; isStale: boolean }>([
  { name: 'forgotten overnight', draft: {}, isStale: true },
  { name: 'put on that day by hand', draft: {}, manualDay: '2026-12-21', isStale: false },
  {
    name: 'of another day than it was made or touched',
    draft: { createdAt: noon(20), updatedAt: noon(22) },
    isStale: false,
  },
  { name: 'of today', draft: { dayKey: '2026-12-22' }, isStale: false },
  { name: 'that corrects a sale', draft: { correctionSourceSaleId: testId(1) }, isStale: false },
  {
    name: 'from before there were corrections',
    draft: { correctionSourceSaleId: undefined as never },
    isStale: true,
  },
  { name: 'already finalized', draft: { status: 'finalized' }, isStale: false },
])('a draft $name moves to today: $isStale', ({ draft, manualDay = null, isStale }) => {
  const yesterday = newSaleDraft('wholesale', null, noon(21));
  expect(isStaleDraftDay({ ...yesterday, ...draft }, noon(22), manualDay)).toBe(isStale);
});

const linesOf = (saleNumber: number, ...quantities: number[]) =>
  quantities.map((quantity) => sampleSaleLine({ saleId: testId(saleNumber), quantity }));

test('a sale repeats another when customer, day, type, total and lines are the same', () => {
  const candidateSale = sale(1, 100, 20);
  const repeats = (earlier: ReturnType<typeof sale>, ...quantities: number[]) =>
    findDuplicateFinalizedSale({
      candidateSale,
      candidateSaleLines: linesOf(1, 1, 2),
      sales: [candidateSale, earlier],
      saleLines: [...linesOf(1, 1, 2), ...linesOf(2, ...quantities)],
    })?.id;
  expect(repeats(sale(2, 100, 10), 2, 1)).toBe(testId(2));
  expect(repeats(sale(2, 100, 10), 3)).toBeUndefined();
  for (const other of [
    { status: 'voided' },
    { saleType: 'return' },
    { dayKey: '2026-12-21' },
    { customerId: testId(9) },
  ] as const) {
    expect(repeats(sale(2, 100, 10, other), 2, 1)).toBeUndefined();
  }
});

test('look-alike sales without a customer know how many they are', () => {
  const anonymous = { customerId: null };
  const sizes = findAnonymousDuplicateSales({
    dayKey: '2026-12-22',
    sales: [
      sale(1, 100, 1, anonymous),
      sale(2, 100, 2, anonymous),
      sale(3, 100, 3, anonymous),
      sale(4, 100, 4),
      sale(5, 100, 5, { ...anonymous, dayKey: '2026-12-21' }),
    ],
    saleLines: [1, 2, 4, 5].flatMap((number) => linesOf(number, 1)),
  });
  expect(sizes).toEqual(
    new Map([
      [testId(1), 2],
      [testId(2), 2],
    ]),
  );
});
