import { expect, test } from 'vitest';
import { buildSaleVoidRecords } from '../../src/accounting/voids/void-records';
import { previewSaleVoid } from '../../src/accounting/voids/void-rules';
import { hashCommandPayload } from '../../src/domain/commands/payload-hash';
import type { SaleFinalizePayload, SaleVoidPayload } from '../../src/domain/commands/sale-payloads';
import {
  sampleFinalizedDraft,
  sampleLot,
  sampleMovement,
  sampleSale,
  sampleSaleLine,
} from '../../src/domain/commands/sample-records';
import { generateUuid } from '../../src/domain/records/ids';
import { defaultStoreLocationId } from '../../src/domain/records/locations';
import { createBusiness, listOf, writeRow } from './business';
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

  const journal = new Map();
  const push = (type: string, payload: object) => {
    const command = { type, payload, baseUpdatedAt: null };
    const envelope = { commandId: generateUuid(), deviceId: generateUuid(), createdAt: now };
    const payloadHash = hashCommandPayload(command as Parameters<typeof hashCommandPayload>[0]);
    return applyCommand(business, journal, { ...envelope, ...command, payloadHash });
  };

  const first = sellerSale(place, customer.id);
  expect(push('sale.finalize', first)).toMatchObject({ status: 'applied' });
  expect(push('sale.void', sellerVoid(first))).toMatchObject({ status: 'applied' });
  expect(push('sale.finalize', sellerSale(place, customer.id))).toMatchObject({ status: 'applied' });

  const moved = listOf(business, 'stockMovements').filter((movement) => movement.variantId === variantId);
  expect(moved.map(({ lotId, quantityDelta }) => [lotId, quantityDelta])).toEqual(
    [pieces, -pieces, pieces, -pieces].map((quantity) => [lot.id, quantity]),
  );
});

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
