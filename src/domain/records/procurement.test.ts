import { describe, expect, it } from 'vitest';
import type { z } from 'zod';
import { extractSchemaIssues } from '../text/schema-issues';
import {
  procurementCorrectionSchema,
  purchaseLineSchema,
  purchaseReceiptSchema,
  purchaseSchema,
  supplierPaymentSchema,
  supplierSchema,
} from './procurement';

const id = (last: number) => `00000000-0000-4000-8000-${String(last).padStart(12, '0')}`;
const stamps = { createdAt: 1_000, updatedAt: 2_000 };

const purchase = {
  id: id(1),
  supplierId: id(2),
  mode: 'operational',
  orderedDayKey: '2026-12-22',
  orderedAt: 1_000,
  note: null,
  ...stamps,
};
const archived = { ...purchase, archivedAt: 2_000, archiveReason: 'Дубль' };

const line = {
  id: id(3),
  purchaseId: id(1),
  modelName: 'Куртка',
  category: null,
  color: null,
  sizeRangeText: null,
  piecesPerPack: 10,
  orderedQuantityPieces: 2_147_483_647,
  orderedUnitPriceLocal: 4_194_304,
  note: null,
  ...stamps,
};

const receipt = {
  id: id(4),
  purchaseId: id(1),
  purchaseLineId: id(3),
  receivedDayKey: '2026-12-22',
  receivedAt: 1_000,
  receivedQuantityPieces: 35,
  receivedPackCount: 3,
  receivedLooseQuantity: 5,
  piecesPerPackSnapshot: 10,
  actualUnitPriceLocal: 450_000,
  cargoUsdPerUnit: 5_000,
  usdToLocalRate: 71_000,
  usdToUzsRate: 120_000_000,
  cargoType: null,
  weightText: null,
  volumeText: null,
  calculatedUnitCostUzs: 82_000,
  finalUnitCostUzs: 82_000,
  wholesalePriceUzs: 95_000,
  retailPriceUzs: 120_000,
  note: null,
  createdAt: 1_000,
};
const stocked = { productId: id(5), variantId: id(6), stockLotId: id(7), stockMovementId: id(8) };

const payment = {
  id: id(9),
  supplierId: id(2),
  dayKey: '2026-12-22',
  amountLocal: 10_000,
  note: null,
  createdAt: 1_000,
};

const correction = {
  id: id(10),
  purchaseId: id(1),
  purchaseLineId: id(3),
  kind: 'manual',
  dayKey: '2026-12-22',
  quantityDeltaPieces: -5,
  amountLocalDelta: 0,
  locationId: id(11),
  variantId: id(6),
  note: null,
  createdAt: 1_000,
};

function issuesOf(schema: z.ZodType, value: unknown): string[] {
  const { error } = schema.safeParse(value);
  const issues = extractSchemaIssues(error);
  expect(issues).toHaveLength(error?.issues.length ?? 0);
  return issues.map(({ code, path }) => `${code} at ${path.join('.')}`);
}

describe('procurement records', () => {
  it.each<[string, z.ZodType, object, string[]]>([
    ['an archive without author, kept on one phone', purchaseSchema, archived, []],
    [
      'an archive without author, shared',
      purchaseSchema,
      { ...archived, businessId: id(12) },
      ['purchase.sharedArchiveMissingAuthor at archivedByUserId'],
    ],
    [
      'an archive without reason',
      purchaseSchema,
      { ...archived, archiveReason: null },
      ['purchase.archiveMissingMetadata at archivedAt'],
    ],
    [
      'an archive author without archive',
      purchaseSchema,
      { ...purchase, archivedByUserId: id(13) },
      ['purchase.archiveMissingMetadata at archivedAt'],
    ],
    [
      'an archive from the future',
      purchaseSchema,
      { ...archived, archivedAt: 2_001 },
      ['purchase.archiveAfterUpdate at archivedAt'],
    ],
    ['the largest line total', purchaseLineSchema, line, []],
    [
      'a line total that money cannot hold',
      purchaseLineSchema,
      { ...line, orderedUnitPriceLocal: 4_194_305 },
      ['purchaseLine.totalOutOfRange at orderedUnitPriceLocal'],
    ],
    [
      'a linked variant without its product',
      purchaseLineSchema,
      { ...line, linkedVariantId: id(6) },
      ['purchaseLine.variantMissingProduct at linkedProductId'],
    ],
    ['a receipt outside the stock', purchaseReceiptSchema, receipt, []],
    ['a receipt into the stock', purchaseReceiptSchema, { ...receipt, ...stocked, locationId: id(11) }, []],
    [
      'a receipt whose packs give another quantity',
      purchaseReceiptSchema,
      { ...receipt, receivedQuantityPieces: 34 },
      ['purchaseReceipt.quantityMismatch at receivedQuantityPieces'],
    ],
    [
      'a stocked receipt without location',
      purchaseReceiptSchema,
      { ...receipt, ...stocked },
      ['purchaseReceipt.stockMissingReferences at locationId'],
    ],
    [
      'a receipt with half of each link',
      purchaseReceiptSchema,
      { ...receipt, productId: id(5), stockMovementId: id(8) },
      ['purchaseReceipt.partialProductLink at productId', 'purchaseReceipt.partialStockLink at stockLotId'],
    ],
    [
      'a payment that names another',
      supplierPaymentSchema,
      { ...payment, originalPaymentId: id(14) },
      ['supplierPayment.paymentHasOriginal at originalPaymentId'],
    ],
    [
      'a reversal of nothing',
      supplierPaymentSchema,
      { ...payment, kind: 'reversal' },
      ['supplierPayment.reversalMissingOriginal at originalPaymentId'],
    ],
    [
      'a reversal of itself',
      supplierPaymentSchema,
      { ...payment, kind: 'reversal', originalPaymentId: payment.id },
      ['supplierPayment.selfReversal at originalPaymentId'],
    ],
    ['fewer pieces', procurementCorrectionSchema, correction, []],
    [
      'fewer pieces with a new lot',
      procurementCorrectionSchema,
      { ...correction, stockLotId: id(7) },
      ['procurementCorrection.negativeHasNewLot at stockLotId'],
    ],
    [
      'more pieces without a variant',
      procurementCorrectionSchema,
      { ...correction, quantityDeltaPieces: 5, variantId: null },
      ['procurementCorrection.quantityMissingStock at locationId'],
    ],
    [
      'another amount with a stock location',
      procurementCorrectionSchema,
      { ...correction, quantityDeltaPieces: 0, amountLocalDelta: -1, variantId: null },
      ['procurementCorrection.amountHasStock at locationId'],
    ],
    [
      'no change at all',
      procurementCorrectionSchema,
      { ...correction, quantityDeltaPieces: 0, locationId: null, variantId: null },
      ['procurementCorrection.noChange at quantityDeltaPieces'],
    ],
  ])('checks %s', (_name, schema, value, issues) => {
    expect(issuesOf(schema, value)).toEqual(issues);
  });

  it('fills what older rows lack and keeps what newer ones add', () => {
    expect(supplierPaymentSchema.parse({ ...payment, receiptPhoto: 'p1' })).toEqual({
      ...payment,
      kind: 'payment',
      originalPaymentId: null,
      receiptPhoto: 'p1',
    });
  });

  it('holds a supplier to a search text of 240 characters', () => {
    const supplier = {
      id: id(2),
      name: 'Гуанчжоу',
      region: 'china',
      currency: 'CNY',
      isActive: true,
      note: null,
      ...stamps,
    };
    expect(supplierSchema.safeParse({ ...supplier, searchText: 'г'.repeat(240) }).success).toBe(true);
    expect(supplierSchema.safeParse({ ...supplier, searchText: 'г'.repeat(241) }).success).toBe(false);
  });
});
