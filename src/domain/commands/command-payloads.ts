import { z } from 'zod';
import * as catalog from './catalog-payloads';
import * as ledger from './ledger-payloads';
import * as other from './other-payloads';
import * as procurement from './procurement-payloads';
import * as sales from './sale-payloads';
import * as stock from './stock-payloads';

/** Every kind of change that a device can send to the server, with what it carries. */
const schemas = {
  'product.upsert': catalog.productUpsertPayloadSchema,
  'product.save': catalog.productSavePayloadSchema,
  'product.save-with-initial-stock': catalog.productSaveWithInitialStockPayloadSchema,
  'product.merge': catalog.productMergePayloadSchema,
  'product.delete': catalog.productDeletePayloadSchema,
  'sku.upsert': catalog.skuUpsertPayloadSchema,
  'sku.setActive': catalog.skuSetActivePayloadSchema,
  'supplier.upsert': procurement.supplierUpsertPayloadSchema,
  'cargo.save': procurement.cargoSavePayloadSchema,
  'cargo.delete': procurement.cargoDeletePayloadSchema,
  'purchase.save': procurement.purchaseSavePayloadSchema,
  'purchase.delete': procurement.purchaseDeletePayloadSchema,
  'purchase.archive': procurement.purchaseArchivePayloadSchema,
  'purchase.archive-duplicate': procurement.purchaseArchiveDuplicatePayloadSchema,
  'purchase.receive': procurement.purchaseReceivePayloadSchema,
  'purchase.record-shortage': procurement.purchaseRecordShortagePayloadSchema,
  'purchase.delete-shortage': procurement.purchaseDeleteShortagePayloadSchema,
  'purchase.void-receipt': procurement.purchaseVoidReceiptPayloadSchema,
  'purchase.set-estimated-arrival': procurement.purchaseSetEstimatedArrivalPayloadSchema,
  'procurement.correct': procurement.procurementCorrectPayloadSchema,
  'supplierPayment.create': procurement.supplierPaymentCreatePayloadSchema,
  'supplierPayment.reverse': procurement.supplierPaymentReversePayloadSchema,
  'customer.upsert': other.customerUpsertPayloadSchema,
  'customer.delete': other.customerDeletePayloadSchema,
  'customer.add-debt': ledger.customerAddDebtPayloadSchema,
  'customer.correct-debt': ledger.customerCorrectDebtPayloadSchema,
  'draft.upsert': other.draftUpsertPayloadSchema,
  'draft.delete': other.draftDeletePayloadSchema,
  'transferDraft.upsert': stock.transferDraftUpsertPayloadSchema,
  'transferDraft.delete': stock.transferDraftDeletePayloadSchema,
  'transferDraft.execute': stock.transferDraftExecutePayloadSchema,
  'location.createContainer': stock.locationCreateContainerPayloadSchema,
  'location.update': stock.locationUpdatePayloadSchema,
  'location.setActive': stock.locationSetActivePayloadSchema,
  'location.delete': stock.locationDeletePayloadSchema,
  'warehouseMap.saveLevel': stock.warehouseMapSaveLevelPayloadSchema,
  'warehouseMap.deleteLevel': stock.warehouseMapDeleteLevelPayloadSchema,
  'inventory.receive': stock.inventoryReceivePayloadSchema,
  'inventory.transfer': stock.inventoryTransferPayloadSchema,
  'inventory.adjust': stock.inventoryAdjustPayloadSchema,
  'sale.finalize': sales.saleFinalizePayloadSchema,
  'sale.void': sales.saleVoidPayloadSchema,
  'sale.replace': sales.saleReplacePayloadSchema,
  'sale.correct-customer': sales.saleCorrectCustomerPayloadSchema,
  'sale.correct-line-variant': sales.saleCorrectLineVariantPayloadSchema,
  'sale.correct-lines': sales.saleCorrectLinesPayloadSchema,
  'payment.settle': ledger.paymentSettlePayloadSchema,
  'payment.void-settlement': ledger.paymentVoidSettlementPayloadSchema,
  'payment.credit-payout': ledger.paymentCreditPayoutPayloadSchema,
  'payment.void-credit-payout': ledger.paymentVoidCreditPayoutPayloadSchema,
  'expenseCategory.upsert': other.expenseCategoryUpsertPayloadSchema,
  'expense.create': other.expenseCreatePayloadSchema,
  'expense.delete': other.expenseDeletePayloadSchema,
  'settings.update-seasons': other.settingsUpdateSeasonsPayloadSchema,
  'settings.update-tag-options': other.settingsUpdateTagOptionsPayloadSchema,
} satisfies Record<string, z.ZodType>;

export type CommandType = keyof typeof schemas;
export const commandTypes = Object.keys(schemas) as [CommandType, ...CommandType[]];
export const commandTypeSchema = z.enum(commandTypes);

/** The payload of a command as it is stored, hashed and sent. */
export type CommandPayload<Type extends CommandType> = z.output<(typeof schemas)[Type]>;

/** The payload as a mutator hands it over: members with a default may be missing. */
export type CommandPayloadInput<Type extends CommandType> = z.input<(typeof schemas)[Type]>;

export const commandPayloadSchemas: {
  readonly [Type in CommandType]: z.ZodType<CommandPayload<Type>, CommandPayloadInput<Type>>;
} = schemas;

/** One member for each command type: comparing `type` narrows `payload`. */
export type TypedCommandPayload = {
  [Type in CommandType]: { type: Type; payload: CommandPayload<Type> };
}[CommandType];

function typedPayloadSchema(type: CommandType) {
  return z.object({ type: z.literal(type), payload: schemas[type] });
}

const [firstType, ...otherTypes] = commandTypes;

// Built from a list, the union's inferred type no longer ties each type to its payload; the map above does.
export const typedCommandPayloadSchema = z.lazy(() =>
  z.discriminatedUnion('type', [typedPayloadSchema(firstType), ...otherTypes.map(typedPayloadSchema)]),
) as z.ZodType<TypedCommandPayload>;
