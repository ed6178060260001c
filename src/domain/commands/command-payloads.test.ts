import { describe, expect, it } from 'vitest';
import type { CommandType } from './command-payloads';
import { type CommandPayloadInput, commandKinds, typedCommandPayloadSchema } from './command-payloads';
import {
  sampleFinalizedDraft,
  sampleId,
  sampleLot,
  sampleMovement,
  samplePayment,
  samplePaymentAllocation,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
  sampleVoidedSales,
} from './sample-records';

function issuesOf<Type extends CommandType>(type: Type, payload: CommandPayloadInput<Type>): string[] {
  const { error } = typedCommandPayloadSchema.safeParse({ type, payload });
  return error?.issues.map(({ message, path }) => `${path.slice(1).join('.')}: ${message}`) ?? [];
}

function times<Item>(count: number, build: (index: number) => Item): Item[] {
  return Array.from({ length: count }, (_, index) => build(index));
}

const repeated = 'Duplicate identifiers are not allowed.';
const ids = (count: number, from = 1_000) => times(count, (index) => sampleId(from + index));

describe('payload schemas', () => {
  it('drop what the payload does not name, keep what its records hold, fill defaults', () => {
    const payment = { ...samplePayment(), receiptPhoto: 'p1' };
    const settled = { payment, paymentAllocations: [], remainingOutstanding: 45_000, balanceAfter: 45_000 };
    expect(commandKinds['payment.settle'].payload.parse(settled)).toEqual({
      payment,
      paymentAllocations: [],
    });
    expect(commandKinds['location.delete'].payload.parse({ locationId: sampleId(1), deletedAt: 1 })).toEqual({
      locationId: sampleId(1),
      mapLevelIds: [],
      deletedAt: 1,
    });
  });

  it('refuse an unknown type and the payload of another type', () => {
    const payload = { expenseId: sampleId(1) };
    expect(typedCommandPayloadSchema.safeParse({ type: 'expense.delete', payload }).success).toBe(true);
    expect(typedCommandPayloadSchema.safeParse({ type: 'expense.remove', payload }).success).toBe(false);
    expect(typedCommandPayloadSchema.safeParse({ type: 'customer.delete', payload }).success).toBe(false);
  });
});

describe('catalogue payloads', () => {
  it('hold a product to 512 variants and base times', () => {
    const saved = (count: number) => ({
      product: sampleProduct(),
      variants: ids(512).map((id) => sampleVariant({ id })),
      baseVariantUpdatedAts: Object.fromEntries(ids(count).map((id) => [id, 1])),
    });
    expect(issuesOf('product.save', saved(512))).toEqual([]);
    expect(issuesOf('product.save', saved(513))).toEqual([
      'baseVariantUpdatedAts: Record cannot contain more than 512 keys.',
    ]);
  });

  const mismatch = 'initialStock.0: Начальный остаток не соответствует создаваемой позиции товара.';
  const desktopIntent = {
    version: 1 as const,
    intentId: sampleId(20),
    businessId: sampleId(21),
    userId: sampleId(22),
    createdAt: 1,
    membershipId: null,
    role: 'owner' as const,
    storeId: sampleId(1),
    requestJson: '{}',
    source: 'product-form' as const,
    groupKey: null,
    rowCount: 1,
    createdProduct: true,
  };
  const opening = {
    lot: sampleLot({ originType: 'opening' }),
    movement: sampleMovement({ movementType: 'opening' }),
  };

  it.each<[string, Partial<CommandPayloadInput<'product.save-with-initial-stock'>>, string[]]>([
    ['received goods', {}, []],
    ['another cost than the variant has', { variants: [sampleVariant({ defaultUnitCost: 1 })] }, [mismatch]],
    [
      'goods without cost',
      {
        variants: [sampleVariant({ defaultUnitCost: 0 })],
        initialStock: [{ lot: sampleLot({ unitCost: 0 }), movement: sampleMovement() }],
      },
      [mismatch],
    ],
    ['a variant of another product', { variants: [sampleVariant({ productId: sampleId(99) })] }, [mismatch]],
    ['an opening stock from this client', { initialStock: [opening] }, [mismatch]],
    ['an opening stock from the desktop client', { initialStock: [opening], desktopIntent }, []],
    [
      'a desktop form that claims two rows',
      { initialStock: [opening], desktopIntent: { ...desktopIntent, rowCount: 2 } },
      ['desktopIntent: Метаданные desktop-операции товара не соответствуют источнику.'],
    ],
    [
      'two entries for one variant',
      {
        initialStock: [
          { lot: sampleLot(), movement: sampleMovement() },
          {
            lot: sampleLot({ id: sampleId(30) }),
            movement: sampleMovement({ id: sampleId(31), lotId: sampleId(30) }),
          },
        ],
      },
      [`initialStock: ${repeated}`],
    ],
  ])('check the initial stock: %s', (_name, changes, issues) => {
    const saved = {
      product: sampleProduct(),
      variants: [sampleVariant()],
      initialStock: [{ lot: sampleLot(), movement: sampleMovement() }],
      ...changes,
    };
    expect(issuesOf('product.save-with-initial-stock', saved)).toEqual(issues);
  });
});

describe('procurement payloads', () => {
  const purchase = {
    id: sampleId(40),
    supplierId: sampleId(41),
    mode: 'operational' as const,
    orderedDayKey: '2026-12-22',
    orderedAt: 1,
    note: null,
    createdAt: 1,
    updatedAt: 2,
  };
  const line = (id: string) => ({
    id,
    purchaseId: purchase.id,
    modelName: 'Куртка',
    category: null,
    color: null,
    sizeRangeText: null,
    piecesPerPack: 10,
    orderedQuantityPieces: 10,
    orderedUnitPriceLocal: 10_000,
    note: null,
    createdAt: 1,
    updatedAt: 2,
  });

  it('count kept and deleted lines together and keep them apart', () => {
    const saved = (deletedLineIds: string[]) => ({ purchase, lines: ids(300).map(line), deletedLineIds });
    expect(issuesOf('purchase.save', saved(ids(200, 2_000)))).toEqual([]);
    expect(issuesOf('purchase.save', saved(ids(201, 2_000)))).toEqual([
      'lines: Combined collection size cannot exceed 500.',
    ]);
    expect(issuesOf('purchase.save', saved(ids(1)))).toEqual([
      'deletedLineIds: The same identifier cannot appear in both collections.',
    ]);
  });

  const archived = { archivedAt: 2, archivedByUserId: sampleId(42), archiveReason: 'Дубль' };
  it.each([
    ['complete', archived, []],
    [
      'of a business, without author',
      { ...archived, archivedByUserId: null, businessId: sampleId(43) },
      ['purchase.archivedByUserId: Архив общего закупа требует автора.'],
    ],
    ['of the demo, where nobody is signed in', { ...archived, archivedByUserId: null }, []],
    [
      'not archived at all',
      {},
      [
        'purchase.archivedAt: Архивирование закупа требует время и автора.',
        'purchase.archiveReason: Укажите причину архивирования закупа.',
      ],
    ],
  ])('check an archived purchase: %s', (_name, archive, issues) => {
    const payload = { purchase: { ...purchase, ...archive }, supplierBalanceTreatment: 'preserve' as const };
    expect(issuesOf('purchase.archive', payload)).toEqual(issues);
  });

  it('delete only purchases without receipts', () => {
    const deletion = { purchaseId: purchase.id, lineIds: [], deletedAt: 1 };
    expect(issuesOf('purchase.delete', deletion)).toEqual([]);
    expect(issuesOf('purchase.delete', { ...deletion, receiptIds: ids(1) })).toHaveLength(1);
  });
});

describe('sale payloads', () => {
  const finalized = {
    finalizedDraft: sampleFinalizedDraft(),
    sale: sampleSale(),
    saleLines: [sampleSaleLine()],
    saleLineLotAllocations: [],
    stockLots: [],
    payment: null,
    paymentAllocations: [],
    stockMovements: [sampleMovement({ movementType: 'sale', quantityDelta: -1, refSaleId: sampleSale().id })],
  };
  const debt = { id: sampleId(50), originType: 'opening-balance' as const };

  it('finalize only a finalized draft that moves stock', () => {
    expect(issuesOf('sale.finalize', finalized)).toEqual([]);
    expect(issuesOf('sale.finalize', { ...finalized, stockMovements: [] })).toHaveLength(1);
    const finalizedDraft = sampleFinalizedDraft({ status: 'draft' });
    expect(issuesOf('sale.finalize', { ...finalized, finalizedDraft })).toHaveLength(1);
  });

  it.each([
    ['a debt of the same customer', true, {}],
    ['a retail debt', false, { saleType: 'retail' as const }],
    ['a debt of another customer', false, { customerId: sampleId(51) }],
    ['a debt of nothing', false, { subtotal: 0, total: 0, debtRemaining: 0 }],
    ['a debt that is partly paid', false, { paidTotal: 1, debtRemaining: 94_999 }],
  ])('let a sale carry %s: %s', (_name, isAccepted, changes) => {
    const additionalDebtSale = sampleSale({ ...debt, ...changes });
    expect(issuesOf('sale.finalize', { ...finalized, additionalDebtSale })).toEqual(
      isAccepted ? [] : ['additionalDebtSale: Доплата к долгу не соответствует оформляемой продаже.'],
    );
  });

  const saleMovement = sampleMovement({ movementType: 'sale-void', refSaleId: sampleSale().id });
  const voided = {
    ...sampleVoidedSales(),
    reversalSaleLines: [sampleSaleLine()],
    reversalPayment: null,
    reversalPaymentAllocations: [],
    reversalStockMovements: [saleMovement],
  };
  const voidedDebt = {
    ...voided,
    ...sampleVoidedSales(debt),
    reversalSaleLines: [],
    reversalStockMovements: [],
  };
  const voidedReturn = {
    ...voided,
    ...sampleVoidedSales({ saleType: 'return', originType: 'return', debtRemaining: 0 }),
  };

  it.each<[string, boolean, CommandPayloadInput<'sale.void'>]>([
    ['a sale', true, voided],
    ['a sale whose goods stay away', false, { ...voided, reversalStockMovements: [] }],
    ['a debt entry', true, voidedDebt],
    ['a debt entry with goods', false, { ...voidedDebt, reversalSaleLines: [sampleSaleLine()] }],
    ['a return', true, voidedReturn],
    ['a return that releases credit', false, { ...voidedReturn, creditReleasePayments: [samplePayment()] }],
  ])('void %s: %s', (_name, isAccepted, payload) => {
    expect(issuesOf('sale.void', payload)).toEqual(
      isAccepted ? [] : ['originalSale.originType: Записи отмены не соответствуют типу аннулируемой записи.'],
    );
  });

  it('replace one and the same sale', () => {
    const sourceSaleId = voided.originalSale.id;
    const replacement = (correctsSaleId: string) => ({
      sourceSaleId,
      draftBaseUpdatedAt: 1,
      voidRecords: voided,
      replacementRecords: {
        ...finalized,
        finalizedDraft: sampleFinalizedDraft({ correctionSourceSaleId: sourceSaleId }),
        sale: sampleSale({ id: sampleId(52), correctsSaleId }),
      },
    });
    expect(issuesOf('sale.replace', replacement(sourceSaleId))).toEqual([]);
    expect(issuesOf('sale.replace', replacement(sampleId(53)))).toEqual([
      'sourceSaleId: Записи исправления ссылаются на разные исходные продажи.',
    ]);
  });

  it.each([
    ['to another amount', true, {}],
    ['to the same amount', false, { subtotal: 95_000, total: 95_000, debtRemaining: 95_000 }],
    ['on another day', false, { dayKey: '2026-12-21' }],
    ['without naming the old entry', false, { correctsSaleId: null }],
  ])('correct a debt %s: %s', (_name, isAccepted, changes) => {
    const replacementSale = sampleSale({
      ...debt,
      id: sampleId(54),
      correctsSaleId: debt.id,
      subtotal: 70_000,
      total: 70_000,
      debtRemaining: 70_000,
      ...changes,
    });
    expect(issuesOf('customer.correct-debt', { voidRecords: voidedDebt, replacementSale })).toEqual(
      isAccepted
        ? []
        : [
            'replacementSale: Исправленный долг должен быть новой записью долга того же клиента с другой суммой.',
          ],
    );
  });
});

describe('payment payloads', () => {
  it('void a settlement of the largest size', () => {
    const voided = (reversals: number) => ({
      paymentId: sampleId(60),
      paymentAllocationIds: ids(500),
      reversalPayments: ids(reversals).map((id) => samplePayment({ id, kind: 'void-reversal' })),
      reversalPaymentAllocations: ids(500).map((id) => samplePaymentAllocation({ id })),
    });
    expect(issuesOf('payment.void-settlement', voided(501))).toEqual([]);
    expect(issuesOf('payment.void-settlement', voided(502))).not.toEqual([]);
  });

  it('void a credit payout only with the payment marked for it', () => {
    const paymentId = sampleId(61);
    const voided = (note: string) => ({
      paymentId,
      reversalPayment: samplePayment({ kind: 'void-reversal', note }),
    });
    expect(issuesOf('payment.void-credit-payout', voided(`credit-payout-void:${paymentId}`))).toEqual([]);
    expect(issuesOf('payment.void-credit-payout', voided(`credit-payout-void:${sampleId(62)}`))).toEqual([
      'reversalPayment: A credit payout void is one customer void-reversal row marked for that payout.',
    ]);
  });

  it('spend each credit offset once', () => {
    const offset = samplePaymentAllocation();
    const added = { sale: sampleSale({ originType: 'opening-balance' }) };
    expect(issuesOf('customer.add-debt', { ...added, creditOffsetAllocations: [offset] })).toEqual([]);
    expect(issuesOf('customer.add-debt', { ...added, creditOffsetAllocations: [offset, offset] })).toEqual([
      `creditOffsetAllocations: ${repeated}`,
    ]);
  });
});

it.each([
  ['leaves the choice of lots to the server', 0, []],
  [
    'takes half a pair',
    1,
    ['stockMovements: Transfer draft execution requires paired movements or server allocation.'],
  ],
  ['takes a pair', 2, []],
])('executes a transfer draft that %s', (_name, count, issues) => {
  const draft = {
    id: sampleId(70),
    status: 'completed' as const,
    title: 'Склад → магазин',
    note: null,
    lines: [],
    createdAt: 1,
    updatedAt: 2,
  };
  const stockMovements = ids(count).map((id) =>
    sampleMovement({ id, movementType: 'transfer-out', transferGroupId: sampleId(71) }),
  );
  expect(issuesOf('transferDraft.execute', { draft, stockMovements })).toEqual(issues);
});
