import {
  sampleCustomer,
  sampleLot,
  sampleMovement,
  samplePayment,
  samplePaymentAllocation,
  sampleProduct,
  sampleSale,
  sampleVariant,
} from '../domain/commands/sample-records';
import { buildStoreLocation, defaultStoreLocationId } from '../domain/records/locations';
import type { Payment, PaymentAllocation, PaymentKind } from '../domain/records/payments';
import type { CustomerDebtProjection } from '../domain/records/projections';
import type { Sale, SaleType } from '../domain/records/sales';
import { persistentStore } from '../platform/key-value-store';
import { posDatabase } from '../store/database';
import {
  loadLocalPaymentAllocations,
  loadLocalPayments,
  loadLocalSaleLines,
  loadLocalSales,
  loadLocalStockMovements,
} from '../store/large-tables-in-test';
import { loadLocalCustomerDebtProjections } from '../store/table-readers';
import { testBusinessId, testId, testStore } from '../store/test-device';
import { closeDevice, type DeviceMode, openDevice } from '../sync/test-modes';
import { addVariantToSaleDraft, createSaleDraft, updateSaleDraftDetails } from './drafts/draft-store';
import { customerBalance } from './ledger/customer-balance';
import type { AccountingRows } from './ledger/customer-ledger';

/** Rows for the rules. Ids are numbers, so that a table of cases can be read; the time is in milliseconds. */
export function sale(number: number, total: number, finalizedAt: number, fields: Partial<Sale> = {}): Sale {
  return sampleSale({
    id: testId(number),
    subtotal: total,
    total,
    debtRemaining: total,
    createdAt: finalizedAt,
    updatedAt: finalizedAt,
    finalizedAt,
    ...fields,
  });
}

export function payment(
  number: number,
  kind: PaymentKind,
  amount: number,
  createdAt: number,
  fields: Partial<Payment> = {},
): Payment {
  return samplePayment({ id: testId(number), kind, amount, createdAt, ...fields });
}

export function allocation(
  paymentNumber: number,
  saleNumber: number,
  amount: number,
  createdAt: number,
): PaymentAllocation {
  return samplePaymentAllocation({
    id: testId(paymentNumber * 1_000 + saleNumber),
    paymentId: testId(paymentNumber),
    saleId: testId(saleNumber),
    amount,
    createdAt,
  });
}

/** A shop with one jacket for 100 and two customers who neither owe nor hold anything. */
export const shopVariant = sampleVariant({
  defaultWholesalePrice: 100,
  defaultRetailPrice: 120,
  defaultUnitCost: 60,
});
export const startingStock = 10_000;
export const [firstCustomerId, secondCustomerId] = [testId(31), testId(32)] as const;

export async function openShop(mode: DeviceMode): Promise<void> {
  persistentStore.write('quillet.capability.customer-credit-return', 'ready');
  await openDevice(mode);
  if (mode !== 'demo') {
    await posDatabase.stores.put(testStore({ primaryStockLocationId: defaultStoreLocationId }));
    await posDatabase.customerDebtProjections.bulkAdd([
      debtProjection(firstCustomerId),
      debtProjection(secondCustomerId, { id: testId(52) }),
    ]);
  }
  await stockShop();
}

export function closeShop(): void {
  closeDevice();
  persistentStore.remove('quillet.capability.customer-credit-return');
}

export function debtProjection(
  customerId: string,
  fields: Partial<CustomerDebtProjection> = {},
): CustomerDebtProjection {
  return {
    id: testId(51),
    businessId: testBusinessId,
    customerId,
    outstandingBalance: 0,
    creditBalance: 0,
    updatedAt: 1,
    ...fields,
  };
}

async function stockShop(): Promise<void> {
  const lots = [60, 70].map((unitCost, index) =>
    sampleLot({ id: testId(61 + index), unitCost, createdAt: index + 1 }),
  );
  await posDatabase.products.add(sampleProduct());
  await posDatabase.productVariants.add(shopVariant);
  await posDatabase.stockLocations.add(buildStoreLocation());
  await posDatabase.stockLots.bulkAdd(lots);
  await posDatabase.stockMovements.bulkAdd(
    lots.map((lot, index) =>
      sampleMovement({
        id: testId(71 + index),
        lotId: lot.id,
        locationId: defaultStoreLocationId,
        quantityDelta: startingStock / 2,
      }),
    ),
  );
  await posDatabase.customers.bulkAdd(
    [firstCustomerId, secondCustomerId].map((id, index) =>
      sampleCustomer({
        id,
        name: `Клиент ${index + 1}`,
        searchText: `клиент ${index + 1}`,
        createdAt: 1,
        updatedAt: 1,
      }),
    ),
  );
}

export async function fillDraft({
  saleType = 'wholesale',
  customerId = firstCustomerId,
  quantity = 1,
}: {
  saleType?: SaleType;
  customerId?: string | null;
  quantity?: number;
} = {}): Promise<string> {
  const draftId = await createSaleDraft(saleType);
  await addVariantToSaleDraft({ draftId, variantId: shopVariant.id, quantity });
  await updateSaleDraftDetails({ draftId, customerId });
  return draftId;
}

/**
 * As the screens see it: with what still waits for the server. In one transaction, because the copies of the large
 * tables in memory don't notice that a test has emptied the device.
 */
export function readShop() {
  return posDatabase.transaction('r', posDatabase.tables, async () => ({
    sales: await loadLocalSales(),
    saleLines: await loadLocalSaleLines(),
    payments: await loadLocalPayments(),
    paymentAllocations: await loadLocalPaymentAllocations(),
    stockMovements: await loadLocalStockMovements(),
    debtProjections: await loadLocalCustomerDebtProjections(),
  }));
}

export function balanceOf(customerId: string, rows: AccountingRows): { debt: number; credit: number } {
  const { outstandingBalance: debt, creditBalance: credit } = customerBalance(customerId, rows);
  return { debt, credit };
}

export const readBalance = async (customerId: string = firstCustomerId) =>
  balanceOf(customerId, await readShop());
