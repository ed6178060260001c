import type { CommandType } from '../../domain/commands/command-payloads';
import { isPlainObject } from '../../domain/unchecked-fields';

const voidedSaleStores = [
  'reversalSale.storeId',
  'reversalSaleLines.storeId',
  'reversalPayment.storeId',
  'reversalPaymentAllocations.storeId',
  'reversalStockMovements.storeId',
];
const voidStores = [
  ...voidedSaleStores,
  'creditReleasePayments.storeId',
  'creditReleasePaymentAllocations.storeId',
];
const finalizedSaleStores = [
  'finalizedDraft.storeId',
  'sale.storeId',
  'saleLines.storeId',
  'saleLineLotAllocations.storeId',
  'payment.storeId',
  'paymentAllocations.storeId',
  'stockMovements.storeId',
];

/** Where the payload of each command names a store; a list on the way stands for each of its records. */
const storeFields: Partial<Record<CommandType, readonly string[]>> = {
  'product.save-with-initial-stock': ['initialStock.movement.storeId'],
  'customer.add-debt': ['sale.storeId'],
  'customer.correct-debt': [...within('voidRecords', voidStores), 'replacementSale.storeId'],
  'draft.upsert': ['draft.storeId'],
  'transferDraft.upsert': ['draft.storeId'],
  'transferDraft.execute': ['draft.storeId', 'stockMovements.storeId'],
  'purchase.delete': ['reversalMovements.storeId'],
  'purchase.receive': ['movement.storeId'],
  'purchase.void-receipt': ['reversalMovement.storeId'],
  'procurement.correct': ['movements.storeId'],
  'inventory.receive': ['movement.storeId'],
  'inventory.transfer': ['initiatingStoreId', 'movements.storeId'],
  'inventory.adjust': ['movements.storeId'],
  'sale.finalize': [...finalizedSaleStores, 'additionalDebtSale.storeId'],
  'sale.void': voidStores,
  'sale.replace': [
    ...within('voidRecords', voidedSaleStores),
    ...within('replacementRecords', finalizedSaleStores),
  ],
  'sale.correct-customer': [],
  'sale.correct-line-variant': ['saleLineLotAllocations.storeId', 'stockMovements.storeId'],
  'sale.correct-lines': [
    'saleLineLotAllocations.storeId',
    'stockMovements.storeId',
    'payments.storeId',
    'paymentAllocations.storeId',
  ],
  'payment.settle': ['payment.storeId', 'paymentAllocations.storeId'],
  'payment.credit-payout': ['payment.storeId'],
  'expense.create': ['expense.storeId'],
};

/** These commands need a current store, even those that name none. */
export const storeScopedCommandTypes: ReadonlySet<string> = new Set(Object.keys(storeFields));

function within(member: string, fields: readonly string[]): string[] {
  return fields.map((field) => `${member}.${field}`);
}

/** Records that already name a store keep it; records that are not there stay absent. */
export function stampStoreIdInCommandPayload<Command extends { type: CommandType; payload: unknown }>(
  command: Command,
  storeId: string,
): Command {
  const fields = storeFields[command.type] ?? [];
  const payload = fields.reduce<unknown>(
    (stamped, field) => fillField(stamped, field.split('.'), storeId),
    command.payload,
  );
  return { ...command, payload };
}

function fillField(value: unknown, [member = '', ...rest]: readonly string[], storeId: string): unknown {
  if (Array.isArray(value)) return value.map((item) => fillField(item, [member, ...rest], storeId));
  if (!isPlainObject(value)) return value;
  if (rest.length === 0) return { ...value, [member]: value[member] ?? storeId };
  return member in value ? { ...value, [member]: fillField(value[member], rest, storeId) } : value;
}
