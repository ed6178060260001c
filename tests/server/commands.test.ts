import { expect, test } from 'vitest';
import { buildSaleVoidRecords } from '../../src/accounting/voids/void-records';
import { previewSaleVoid } from '../../src/accounting/voids/void-rules';
import { planProductMerge } from '../../src/catalog/editing/merge-records';
import { hashCommandPayload } from '../../src/domain/commands/payload-hash';
import type { SaleFinalizePayload, SaleVoidPayload } from '../../src/domain/commands/sale-commands';
import {
  sampleFinalizedDraft,
  sampleLot,
  sampleMovement,
  samplePayment,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../../src/domain/commands/sample-records';
import { generateUuid } from '../../src/domain/records/ids';
import { defaultStoreLocationId } from '../../src/domain/records/locations';
import { creditReversalNote } from '../../src/domain/records/payment-links';
import {
  buildCompletedTransferDraft,
  buildTransferDraftRecord,
} from '../../src/inventory/transfer-lists/draft-records';
import { type Business, createBusiness, listOf, onHand, secondStoreLocationId, writeRow } from './business';
import { applyCommand } from './commands';

const now = Date.UTC(2026, 11, 22);
const pieces = 3;

test('goods that were sold and brought back before the server heard of it can be sold again', () => {
  const business = createBusiness(now);
  const [customer] = listOf(business, 'customers');
  const [variant] = listOf(business, 'productVariants');
  const variantId = generateUuid();
  if (!customer || !variant) throw new Error('The demo has both.');
  const lot = sampleLot({ id: generateUuid(), variantId });
  const place = { variantId, locationId: defaultStoreLocationId };
  writeRow(business, 'productVariants', { ...variant, id: variantId }, now);
  writeRow(business, 'stockLots', lot, now);
  const received = sampleMovement({ id: generateUuid(), ...place, lotId: lot.id, quantityDelta: pieces });
  writeRow(business, 'stockMovements', received, now);

  const push = pusherTo(business);

  const first = sellerSale(place, customer.id);
  expect(push('sale.finalize', first)).toMatchObject({ status: 'applied' });
  expect(push('sale.void', sellerVoid(first))).toMatchObject({ status: 'applied' });
  expect(push('sale.finalize', sellerSale(place, customer.id))).toMatchObject({ status: 'applied' });

  const moved = listOf(business, 'stockMovements').filter((movement) => movement.variantId === variantId);
  expect(moved.map(({ lotId, quantityDelta }) => [lotId, quantityDelta])).toEqual(
    [pieces, -pieces, pieces, -pieces].map((quantity) => [lot.id, quantity]),
  );
});

test('a list is carried over once, and a count holds only for the stock that it was made against', () => {
  const business = createBusiness(now);
  const [variant] = listOf(business, 'productVariants');
  const variantId = variant?.id ?? '';
  const push = pusherTo(business);
  const line = { id: generateUuid(), variantId, quantity: pieces, status: 'picked' } as const;
  const route = { fromLocationId: defaultStoreLocationId, toLocationId: secondStoreLocationId };
  const input = { lines: [{ ...line, ...route }] };
  const draft = buildTransferDraftRecord({ stored: null, input, storeId: null, now });
  const there = onHand(business, variantId, defaultStoreLocationId);
  expect(push('transferDraft.upsert', { draft })).toMatchObject({ status: 'applied' });
  const transferGroupId = generateUuid();
  const done = {
    draft: buildCompletedTransferDraft(draft, { now, transferGroupId, completer: null }),
    stockMovements: [],
  };
  expect(push('transferDraft.execute', done, now)).toMatchObject({ status: 'applied' });
  expect(push('transferDraft.execute', done, now)).toMatchObject({ errorCode: 'transfer-closed' });
  expect(onHand(business, variantId, defaultStoreLocationId)).toBe(there - pieces);

  const place = { variantId, locationId: defaultStoreLocationId };
  const stocked = listOf(business, 'stockMovements').find(
    (row) => row.variantId === variantId && row.locationId === defaultStoreLocationId,
  );
  const movement = sampleMovement({
    id: generateUuid(),
    ...place,
    lotId: stocked?.lotId ?? null,
    movementType: 'adjustment',
    reason: 'count-correction',
    countedOnHand: there - 1,
    quantityDelta: -1,
  });
  const count = (observedOnHand: number) =>
    push('inventory.adjust', { observedOnHand, lot: null, movements: [movement] });
  expect(count(there)).toMatchObject({ status: 'conflict', errorCode: 'stale-count' });
  expect(count(there - pieces)).toMatchObject({ status: 'applied' });
});

test('what other phones bring and sell as a duplicate that has been merged counts for the main product', () => {
  const business = createBusiness(now);
  const [customer] = listOf(business, 'customers');
  const push = pusherTo(business);
  const [source, target] = [1, 2].map(() => {
    const product = sampleProduct({ id: generateUuid() });
    const variant = sampleVariant({ id: generateUuid(), productId: product.id });
    writeRow(business, 'products', product, now);
    writeRow(business, 'productVariants', variant, now);
    return { product, variant };
  });
  if (!source || !target || !customer) throw new Error('There are two products and a customer.');
  const variantId = source.variant.id;
  const receive = () => {
    const lot = sampleLot({ id: generateUuid(), variantId });
    const place = { variantId, lotId: lot.id, locationId: defaultStoreLocationId };
    const movement = sampleMovement({ id: generateUuid(), ...place, quantityDelta: pieces });
    return push('inventory.receive', { variant: source.variant, lot, movement });
  };
  const merge = planProductMerge(
    {
      sourceProduct: source.product,
      sourceVariants: [source.variant],
      targetProduct: target.product,
      targetVariants: [target.variant],
      sourceProductAliases: [],
      openSaleDrafts: [],
      transferDrafts: [],
      warehouseMapLevels: [],
      stockLots: [],
      stockMovements: [],
    },
    now,
  );

  expect(receive()).toMatchObject({ status: 'applied' });
  expect(push('product.merge', merge)).toMatchObject({ status: 'applied' });
  expect(receive()).toMatchObject({ status: 'applied' });
  const place = { variantId, locationId: defaultStoreLocationId };
  expect(push('sale.finalize', sellerSale(place, customer.id))).toMatchObject({ status: 'applied' });
  const inStock = [variantId, target.variant.id].map((id) => onHand(business, id, defaultStoreLocationId));
  expect(inStock).toEqual([0, pieces]);
});

test('what a return pays of a debt is paid at the moment of the return, and is no advance', () => {
  const business = createBusiness(now);
  const debt = listOf(business, 'sales').find(({ debtRemaining }) => debtRemaining > 0);
  const variant = listOf(business, 'productVariants').find(({ defaultUnitCost }) => defaultUnitCost > 0);
  if (!debt || !variant) throw new Error('The demo has both.');
  const { customerId } = debt;
  const place = { variantId: variant.id, locationId: defaultStoreLocationId };
  const bought = sellerSale(place, customerId ?? '');
  const sale = { ...bought.sale, saleType: 'return', paidTotal: 0, debtRemaining: 0 } as const;
  const payment = samplePayment({
    id: generateUuid(),
    customerId,
    saleId: sale.id,
    kind: 'return-debt-offset',
    amount: sale.total,
    createdAt: now - 1_000,
  });
  const lot = sampleLot({ id: generateUuid(), variantId: variant.id });
  const stockMovements = bought.stockMovements.map((movement) => ({
    ...movement,
    lotId: lot.id,
    movementType: 'return' as const,
    quantityDelta: pieces,
  }));
  const payload = { ...bought, sale, payment, stockLots: [lot], stockMovements };
  expect(pusherTo(business)('sale.finalize', payload)).toMatchObject({ status: 'applied' });
  const paid = listOf(business, 'paymentAllocations').filter(({ paymentId }) => paymentId === payment.id);
  expect(paid).toMatchObject([{ saleId: debt.id, amount: sale.total, createdAt: payment.createdAt }]);
});

test('a payout is refused where it would take an advance that was taken back after it', () => {
  const business = createBusiness(now);
  const customerId = generateUuid();
  const paid = { customerId, saleId: null, kind: 'settlement', amount: 100 } as const;
  const [takenBack, kept] = [1, 2].map((createdAt) =>
    samplePayment({ id: generateUuid(), ...paid, createdAt: now + createdAt }),
  );
  const note = creditReversalNote(takenBack?.id ?? '');
  const reversal = { ...paid, id: generateUuid(), kind: 'void-reversal', note, createdAt: now + 9 } as const;
  for (const payment of [takenBack, kept, samplePayment(reversal)]) {
    if (payment) writeRow(business, 'payments', payment, now);
  }
  const payOut = (createdAt: number) => {
    const payout = { ...paid, id: generateUuid(), kind: 'credit-payout', amount: 20, createdAt } as const;
    return pusherTo(business)('payment.credit-payout', { payment: samplePayment(payout) });
  };
  expect(payOut(now + 5)).toMatchObject({ errorCode: 'insufficient-credit' });
  expect(payOut(now + 10)).toMatchObject({ status: 'applied' });
});

function pusherTo(business: Business) {
  const journal = new Map();
  return (type: string, payload: object, baseUpdatedAt: number | null = null) => {
    const command = { type, payload, baseUpdatedAt };
    const envelope = { commandId: generateUuid(), deviceId: generateUuid(), createdAt: now };
    const payloadHash = hashCommandPayload(command as Parameters<typeof hashCommandPayload>[0]);
    return applyCommand(business, journal, { ...envelope, ...command, payloadHash });
  };
}

/** As a seller's phone sends it, which is told nothing of lots. */
function sellerSale(
  place: { variantId: string; locationId: string },
  customerId: string,
): SaleFinalizePayload {
  const sale = sampleSale({ id: generateUuid(), customerId });
  const line = { id: generateUuid(), saleId: sale.id, variantId: place.variantId, quantity: pieces };
  const movement = { movementType: 'sale', lotId: null, refSaleId: sale.id, quantityDelta: -pieces } as const;
  return {
    finalizedDraft: sampleFinalizedDraft({ id: generateUuid(), customerId }),
    sale,
    saleLines: [sampleSaleLine(line)],
    saleLineLotAllocations: [],
    stockLots: [],
    payment: null,
    paymentAllocations: [],
    stockMovements: [sampleMovement({ id: generateUuid(), ...place, ...movement })],
  };
}

function sellerVoid({ sale, saleLines, stockMovements }: SaleFinalizePayload): SaleVoidPayload {
  const rows = { sales: [sale], payments: [], paymentAllocations: [] };
  return buildSaleVoidRecords({
    sale,
    saleLines,
    preview: previewSaleVoid({ ...rows, sale, saleLines, stockMovements }),
    now,
    reason: 'entry-error',
    note: null,
    finalizerFields: sale,
  });
}
