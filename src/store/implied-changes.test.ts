import { expect, it } from 'vitest';
import type { SyncCommand } from '../domain/commands/wire';
import {
  buildPendingChangesForCommand,
  collectCreatedRecordKeys,
  collectTouchedRecordKeys,
  projectCommandChanges,
} from './implied-changes';

function command(type: SyncCommand['type'], payload: object, baseUpdatedAt: number | null = null) {
  return { commandId: 'c', createdAt: 500, baseUpdatedAt, type, payload } as unknown as SyncCommand;
}

const row = (id: string, more: object = {}) => ({ id, createdAt: 10, updatedAt: 20, ...more });

const voidRecords = {
  originalSale: row('original'),
  reversalSale: row('reversal', { updatedAt: 30 }),
  reversalSaleLines: [row('reversal-line')],
  reversalPayment: null,
  reversalPaymentAllocations: [],
  reversalStockMovements: [row('back-in-stock')],
  creditOffsetAllocations: [row('void-offset')],
};

const finalizeRecords = {
  sale: row('sale', { updatedAt: 40, customerId: 'customer' }),
  saleLines: [row('line')],
  saleLineLotAllocations: [],
  stockLots: [row('lot')],
  payment: null,
  paymentAllocations: [row('allocation', { saleId: 'sale', paymentId: 'earlier-payment' })],
  stockMovements: [
    row('movement', { variantId: 'variant', locationId: 'hall', lotId: null }),
    row('movement-2', { variantId: 'variant', locationId: 'hall', lotId: 'lot' }),
  ],
};

function outline(changes: { table: string; operation: string; recordId: string; changedAt: number }[]) {
  return changes.map(
    ({ table, operation, recordId, changedAt }) => `${operation} ${table} ${recordId} @${changedAt}`,
  );
}

it.each([
  [
    'sale.finalize',
    finalizeRecords,
    [
      'upsert sales sale @40',
      'upsert saleLines line @40',
      'upsert stockLots lot @10',
      'upsert paymentAllocations allocation @10',
      'upsert stockMovements movement @10',
      'upsert stockMovements movement-2 @10',
    ],
  ],
  [
    'customer.correct-debt',
    { voidRecords, replacementSale: row('debt'), creditOffsetAllocations: [row('offset')] },
    [
      'upsert sales original @20',
      'upsert sales reversal @30',
      'upsert saleLines reversal-line @30',
      'upsert stockMovements back-in-stock @10',
      'upsert paymentAllocations void-offset @10',
      'upsert sales debt @20',
      'upsert paymentAllocations offset @10',
    ],
  ],
  [
    'purchase.void-receipt',
    { purchase: row('purchase'), receipt: row('receipt'), cargoItem: null, reversalMovement: null },
    ['upsert purchases purchase @20', 'upsert purchaseReceipts receipt @10'],
  ],
  [
    'location.delete',
    { locationId: 'container', mapLevelIds: ['level'], deletedAt: 77 },
    ['delete warehouseMapLevels level @77', 'delete stockLocations container @77'],
  ],
  ['payment.void-settlement', { paymentId: 'payment' }, []],
  ['draft.upsert', { draft: row('draft') }, []],
] as const)('"%s" changes its rows in order', (type, payload, expected) => {
  expect(outline(projectCommandChanges(command(type, payload)))).toEqual(expected);
});

it('numbers the pending changes through and gives them the time of the command', () => {
  const replace = command('sale.replace', { voidRecords, replacementRecords: finalizeRecords });
  const changes = buildPendingChangesForCommand('m', replace);
  expect(changes.map(({ id }) => id)).toEqual(changes.map((_, index) => `m:${index}`));
  expect(changes.map(({ recordId }) => recordId).slice(0, 6)).toEqual([
    'original',
    'reversal',
    'reversal-line',
    'back-in-stock',
    'void-offset',
    'sale',
  ]);
  expect(new Set(changes.map(({ createdAt }) => createdAt))).toEqual(new Set([500]));
});

it('names the records that a command creates', () => {
  const keysOf = (created: SyncCommand) =>
    collectCreatedRecordKeys(created).map(({ table, recordId }) => `${table}:${recordId}`);
  expect(keysOf(command('customer.upsert', { customer: row('customer') }))).toEqual(['customers:customer']);
  expect(keysOf(command('customer.upsert', { customer: row('customer') }, 5))).toEqual([]);
  const variants = [row('known'), row('new')];
  const productSave = { product: row('product'), variants, baseVariantUpdatedAts: { known: 5 } };
  expect(keysOf(command('product.save', productSave, 5))).toEqual(['productVariants:new']);
  expect(keysOf(command('sale.finalize', finalizeRecords))).toEqual(['sales:sale', 'stockLots:lot']);
});

it('finds nothing in what another version left here, and does not fail over it', () => {
  const older = command('sale.finalize', { sale: row('sale') });
  expect([collectCreatedRecordKeys(older), collectTouchedRecordKeys(older)]).toEqual([[], []]);
});

it('names the records that a sale needs', () => {
  const touched = collectTouchedRecordKeys(command('sale.finalize', finalizeRecords));
  expect(touched.map(({ table, recordId }) => `${table}:${recordId}`)).toEqual([
    'customers:customer',
    'sales:sale',
    'payments:earlier-payment',
    'productVariants:variant',
    'stockLocations:hall',
    'productVariants:variant',
    'stockLocations:hall',
    'stockLots:lot',
  ]);
});
