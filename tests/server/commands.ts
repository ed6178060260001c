import { allocateLotsOldestFirst, variantHasLotHistory } from '../../src/accounting/finalize/lot-allocation';
import {
  allocateCustomerCredit,
  type CustomerCreditBalance,
  computeCustomerCreditBalances,
  totalAvailableCredit,
} from '../../src/accounting/ledger/customer-credit';
import { sumAmounts } from '../../src/accounting/ledger/customer-ledger';
import { findVoidedCreditPayoutIds } from '../../src/accounting/ledger/voided-payments';
import {
  buildSettlementVoidRecords,
  previewSettlementVoid,
} from '../../src/accounting/payments/settlement-void-rules';
import { buildSaleVoidRecords } from '../../src/accounting/voids/void-records';
import { previewSaleVoid } from '../../src/accounting/voids/void-rules';
import { toggleHiddenTagOption } from '../../src/catalog/attributes/hidden-tag-options';
import { hashCommandPayload } from '../../src/domain/commands/payload-hash';
import type { SaleFinalizePayload, SaleVoidPayload } from '../../src/domain/commands/sale-commands';
import {
  type PushCommandResult,
  type ServerCommandStatus,
  type SyncCommand,
  syncCommandSchema,
} from '../../src/domain/commands/wire';
import type { AppSettings, UserRole } from '../../src/domain/records/app-settings';
import { generateUuid } from '../../src/domain/records/ids';
import type { Payment } from '../../src/domain/records/payments';
import type { SupplierPayment } from '../../src/domain/records/procurement';
import { buildRoutedTransferMovements } from '../../src/inventory/stock/transfer-movements';
import { executableTransferLines } from '../../src/inventory/transfer-lists/executable-lines';
import { projectCommandChanges } from '../../src/store/implied-changes';
import { isOutdated } from './base-times';
import {
  type Business,
  deleteRow,
  listOf,
  onHand,
  rowsOf,
  settleCustomers,
  settleStock,
  transact,
  writeRow,
} from './business';
import { carryToMainVariants, variantInStock } from './merged-stock';
import { settleCargo } from './procurement';
import { Refusal } from './refusal';
import { checkRights } from './rights';
import { checkStandingRules } from './standing-rules';

export type Journal = Map<string, ServerCommandStatus>;

/** Applies a command once. A refused one changes nothing, and the same command always gets the same answer. */
export function applyCommand(
  business: Business,
  journal: Journal,
  received: unknown,
  role: UserRole = 'owner',
): PushCommandResult {
  const command = syncCommandSchema.parse(received);
  const { commandId, deviceId, type, payloadHash } = command;
  const known = journal.get(commandId);
  if (known) {
    const status =
      known.status === 'applied' ? 'duplicate' : known.status === 'pending' ? 'retryable' : known.status;
    return { commandId, status, errorCode: known.errorCode, errorMessage: known.errorMessage };
  }
  const settled = (
    status: 'applied' | 'conflict' | 'rejected',
    errorCode: string | null = null,
    errorMessage: string | null = null,
  ): PushCommandResult => {
    journal.set(commandId, { commandId, deviceId, type, payloadHash, status, errorCode, errorMessage });
    return { commandId, status, errorCode, errorMessage };
  };
  try {
    checkRights(business, command, role);
    transact(business, () => write(business, command));
    return settled('applied');
  } catch (error) {
    if (error instanceof Refusal) return settled(error.status, error.code, error.message);
    throw error;
  }
}

function write(business: Business, command: SyncCommand): void {
  if (hashCommandPayload(command) !== command.payloadHash) {
    throw new Refusal('rejected', 'payload-hash-mismatch', 'Содержимое команды изменилось в пути.');
  }
  if (isOutdated(business, command)) {
    throw new Refusal('conflict', 'stale-base', 'Запись уже изменили на другом устройстве.');
  }
  const now = Date.now();
  const customers = new Set<string>();
  const variants = new Set<string>();
  const returned: Payment[] = [];
  for (const part of checkedParts(business, withoutCreditOffsets(command))) {
    const changes = projectCommandChanges(part);
    for (const { table, recordId, operation, payload } of changes) {
      if (table === 'customerDebtProjections' || table === 'saleDrafts') continue;
      if (operation === 'delete') {
        deleteRow(business, table, recordId, now);
        continue;
      }
      const row = payload as { id: string; customerId?: string | null; variantId?: string };
      writeRow(business, table, row, now);
      if (row.customerId) customers.add(row.customerId);
      if (table === 'customers') customers.add(row.id);
      if (row.variantId) variants.add(row.variantId);
      if (table === 'payments' && (payload as Payment).kind === 'return-debt-offset') {
        returned.push(payload as Payment);
      }
    }
    checkStandingRules(business, changes);
  }
  for (const variantId of carryToMainVariants(business, variants, now)) variants.add(variantId);
  settleStock(business, variants, now);
  settleCustomers(business, customers, Math.max(now, command.createdAt), returned);
}

/** A phone offers to spend credit on the debts that it knows. Only here are all of them known. */
function withoutCreditOffsets(command: SyncCommand): SyncCommand {
  const text = JSON.stringify(command, (name, value) =>
    name === 'creditOffsetAllocations' ? undefined : value,
  );
  return syncCommandSchema.parse(JSON.parse(text));
}

/** The same command, with everything that only the server can know put right. */
function* checkedParts(business: Business, command: SyncCommand): Generator<SyncCommand> {
  switch (command.type) {
    case 'sale.finalize':
      yield { ...command, payload: resolveSale(business, command.payload) };
      return;
    case 'sale.void':
      yield { ...command, payload: resolveSaleVoid(business, command.payload) };
      return;
    case 'sale.replace': {
      const { voidRecords, replacementRecords } = command.payload;
      yield { ...command, type: 'sale.void', payload: resolveSaleVoid(business, voidRecords) };
      yield { ...command, type: 'sale.finalize', payload: resolveSale(business, replacementRecords) };
      return;
    }
    case 'customer.correct-debt':
      resolveSaleVoid(business, command.payload.voidRecords);
      break;
    case 'payment.settle':
      // Other phones may have been paid meanwhile: the payment finds its debts here.
      yield {
        ...command,
        payload: { ...command.payload, paymentAllocations: [] },
      };
      return;
    case 'payment.void-settlement':
      checkSettlementVoid(business, command.payload);
      break;
    case 'customer.upsert': {
      const { customer } = command.payload;
      const photoId = rowsOf(business, 'customers').get(customer.id)?.photoId ?? null;
      yield { ...command, payload: { customer: { ...customer, photoId } } };
      return;
    }
    // A phone sends all the settings that it knows; those that it did not change may be old.
    case 'settings.update-seasons': {
      const { seasonSellingMonths, updatedAt } = command.payload.appSettings;
      const appSettings = { ...storedSettings(business), seasonSellingMonths, updatedAt };
      yield { ...command, payload: { appSettings } };
      return;
    }
    case 'settings.update-tag-options': {
      const { appSettings: sent, change } = command.payload;
      const stored = storedSettings(business);
      const hiddenTagOptions = toggleHiddenTagOption(stored.hiddenTagOptions, change);
      const appSettings = { ...stored, hiddenTagOptions, updatedAt: sent.updatedAt };
      yield { ...command, payload: { appSettings, change } };
      return;
    }
    case 'payment.credit-payout':
      checkCreditPayout(business, command.payload.payment);
      break;
    case 'payment.void-credit-payout':
      if (findVoidedCreditPayoutIds(listOf(business, 'payments')).has(command.payload.paymentId)) {
        throw alreadyVoided();
      }
      break;
    case 'inventory.adjust':
      checkCount(business, command.payload);
      break;
    case 'transferDraft.execute':
      yield { ...command, payload: resolveTransfer(business, command) };
      return;
    case 'supplierPayment.reverse':
      checkPaymentReversal(business, command.payload.reversalPayment);
      break;
  }
  yield settleCargo(business, command);
}

function checkPaymentReversal(business: Business, { originalPaymentId }: SupplierPayment): void {
  const payments = listOf(business, 'supplierPayments');
  if (payments.some((payment) => payment.originalPaymentId === originalPaymentId)) throw alreadyVoided();
}

type CommandOf<Type extends SyncCommand['type']> = Extract<SyncCommand, { type: Type }>;

/** A count only holds for the stock that it was made against. */
function checkCount(
  business: Business,
  { observedOnHand, movements }: CommandOf<'inventory.adjust'>['payload'],
): void {
  const [counted] = movements;
  if (!counted || observedOnHand === undefined) return;
  if (onHand(business, counted.variantId, counted.locationId) !== observedOnHand) {
    throw new Refusal('conflict', 'stale-count', 'Остаток изменился во время пересчёта.');
  }
}

/** A seller's phone knows no lots: they are taken here, the oldest first. */
function resolveTransfer(
  business: Business,
  { payload, baseUpdatedAt }: CommandOf<'transferDraft.execute'>,
): CommandOf<'transferDraft.execute'>['payload'] {
  const { draft, stockMovements } = payload;
  const stored = rowsOf(business, 'transferDrafts').get(draft.id);
  if (stored?.status !== 'draft') {
    throw new Refusal('conflict', 'transfer-closed', 'Этот список переноса уже закрыт.');
  }
  if (stored.updatedAt !== baseUpdatedAt) {
    throw new Refusal('conflict', 'stale-base', 'Список переноса уже изменили на другом устройстве.');
  }
  if (stockMovements.length > 0) return payload;
  try {
    const movements = buildRoutedTransferMovements({
      lines: executableTransferLines(draft),
      stockLots: listOf(business, 'stockLots'),
      stockMovements: listOf(business, 'stockMovements'),
      transferGroupId: draft.completedTransferGroupId ?? generateUuid(),
      stores: listOf(business, 'stores'),
      initiatingStoreId: draft.storeId,
      note: draft.note,
      now: draft.completedAt ?? draft.updatedAt,
    });
    return { draft, stockMovements: movements };
  } catch (error) {
    throw new Refusal('rejected', 'insufficient-stock', error instanceof Error ? error.message : '');
  }
}

function storedSettings(business: Business): AppSettings {
  const [settings] = listOf(business, 'appSettings');
  if (!settings) throw new Refusal('rejected', 'settings-missing', 'Настройки не найдены.');
  return settings;
}

const alreadyVoided = () =>
  new Refusal('conflict', 'already-voided', 'Запись уже аннулирована на другом устройстве.');

function resolveSale(business: Business, payload: SaleFinalizePayload): SaleFinalizePayload {
  const { sale } = payload;
  const [template] = payload.stockMovements;
  if (template === undefined || rowsOf(business, 'sales').has(sale.id)) throw alreadyVoided();
  const settled = { ...payload, ...payFor(business, payload) };
  if (sale.saleType === 'return') return costReturn(business, settled);

  const stockLots = listOf(business, 'stockLots');
  const stockMovements: SaleFinalizePayload['stockMovements'] = [];
  const saleLineLotAllocations: SaleFinalizePayload['saleLineLotAllocations'] = [];
  const saleLines = payload.saleLines.map((line) => {
    const { quantity } = line;
    const { locationId, createdAt, storeId } = template;
    const variantId = variantInStock(business, line, locationId);
    if (onHand(business, variantId, locationId) < quantity) {
      throw new Refusal(
        'rejected',
        'insufficient-stock',
        `В магазине не хватает остатка: ${line.itemLabel}.`,
      );
    }
    const stock = { stockLots, stockMovements: [...listOf(business, 'stockMovements'), ...stockMovements] };
    const takes = variantHasLotHistory(variantId, stock)
      ? allocateLotsOldestFirst({
          variantId,
          requestedQuantity: quantity,
          storeLocationId: locationId,
          ...stock,
        })
      : [];
    const costTotal = takes.reduce((sum, take) => sum + take.costTotal, 0);
    for (const take of takes) {
      const id = generateUuid();
      saleLineLotAllocations.push({ ...take, id, storeId, saleLineId: line.id, createdAt });
    }
    for (const { lotId, quantity: pieces } of takes.length > 0 ? takes : [{ lotId: null, quantity }]) {
      stockMovements.push({ ...template, id: generateUuid(), variantId, lotId, quantityDelta: -pieces });
    }
    return { ...line, variantId, costTotal, profitTotal: line.lineTotal - costTotal };
  });
  return { ...settled, saleLines, saleLineLotAllocations, stockMovements };
}

/** A seller's phone knows no costs: what came back is worth what the goods cost now. */
function costReturn(business: Business, payload: SaleFinalizePayload): SaleFinalizePayload {
  const costOf = (variantId: string) => {
    const cost = rowsOf(business, 'productVariants').get(variantId)?.defaultUnitCost ?? 0;
    if (cost > 0) return cost;
    throw new Refusal('rejected', 'cost-missing', 'У товара нет себестоимости.');
  };
  return {
    ...payload,
    stockLots: payload.stockLots.map((lot) => ({ ...lot, unitCost: costOf(lot.variantId) })),
    saleLines: payload.saleLines.map((line) => {
      const costTotal = costOf(line.variantId) * line.quantity;
      return { ...line, costTotal, profitTotal: costTotal - line.lineTotal };
    }),
  };
}

/** The money handed over counts as it was; credit may have been spent meanwhile, and is taken from what is left. */
function payFor(business: Business, { sale, payment, paymentAllocations }: SaleFinalizePayload) {
  const own = paymentAllocations.filter(
    ({ paymentId, saleId }) =>
      payment?.kind === 'sale-time' && paymentId === payment.id && saleId === sale.id,
  );
  if (sale.saleType === 'return') return { sale, paymentAllocations: own };
  const amountToApply = sale.paidTotal - sumAmounts(own);
  const credit = allocateCustomerCredit({
    amountToApply,
    creditBalances: creditsOf(business, sale.customerId),
  });
  const paidTotal = sumAmounts([...own, ...credit]);
  const place = { saleId: sale.id, storeId: sale.storeId, createdAt: sale.finalizedAt };
  return {
    sale: { ...sale, paidTotal, debtRemaining: sale.total - paidTotal },
    paymentAllocations: [...own, ...credit.map((take) => ({ ...take, ...place, id: generateUuid() }))],
  };
}

function creditsOf(
  business: Business,
  customerId: string | null,
  newPayments: readonly Payment[] = [],
): CustomerCreditBalance[] {
  return computeCustomerCreditBalances({
    sales: listOf(business, 'sales'),
    payments: [...listOf(business, 'payments'), ...newPayments],
    paymentAllocations: listOf(business, 'paymentAllocations'),
  }).filter((credit) => credit.customerId === customerId);
}

/** A payout takes credit that is older than itself, and none that was taken back after it. */
function checkCreditPayout(business: Business, payout: Payment): void {
  const creditAfter = (payments: readonly Payment[]) =>
    totalAvailableCredit(creditsOf(business, payout.customerId, payments));
  if (creditAfter([]) - creditAfter([payout]) < payout.amount) {
    throw new Refusal('conflict', 'insufficient-credit', 'Аванс клиента уже израсходован.');
  }
}

/**
 * The void must undo exactly what stands here, not what the phone saw: the goods go back into the lots that they were
 * taken from, which a seller's phone never knows.
 */
function resolveSaleVoid(business: Business, received: SaleVoidPayload): SaleVoidPayload {
  const sale = rowsOf(business, 'sales').get(received.originalSale.id);
  if (!sale) throw new Refusal('conflict', 'sale-missing', 'Продажа не найдена.');
  const customerAccountingRows = {
    sales: listOf(business, 'sales'),
    payments: listOf(business, 'payments'),
    paymentAllocations: listOf(business, 'paymentAllocations'),
  };
  const saleLines = listOf(business, 'saleLines').filter(({ saleId }) => saleId === sale.id);
  const stockMovements = listOf(business, 'stockMovements');
  const preview = previewSaleVoid({
    ...customerAccountingRows,
    sale,
    saleLines,
    stockMovements,
    currentStockMovements: stockMovements,
    customerAccountingRows,
  });
  const { blockingCode, blockingReason } = preview.eligibility;
  if (blockingCode) throw new Refusal('conflict', blockingCode, blockingReason ?? blockingCode);
  const expected = buildSaleVoidRecords({
    sale,
    saleLines,
    preview,
    now: received.reversalSale.createdAt,
    reason: 'other',
    note: null,
    finalizerFields: received.reversalSale,
  });
  const money = (records: SaleVoidPayload) =>
    JSON.stringify([
      records.reversalPayment?.amount ?? 0,
      records.reversalPaymentAllocations.map(({ saleId, amount }) => `${saleId}:${amount}`).sort(),
      (records.creditReleasePayments ?? []).map(({ note, amount }) => `${note}:${amount}`).sort(),
    ]);
  if (money(expected) !== money(received)) throw staleMoney();
  const { id: refSaleId, storeId } = received.reversalSale;
  return {
    ...received,
    reversalStockMovements: expected.reversalStockMovements.map((row) => ({ ...row, refSaleId, storeId })),
  };
}

const staleMoney = () =>
  new Refusal('conflict', 'stale-payments', 'Оплаты по этой записи изменились на другом устройстве.');

function checkSettlementVoid(
  business: Business,
  received: { paymentId: string; reversalPayments: readonly { saleId: string | null; amount: number }[] },
): void {
  const payment = rowsOf(business, 'payments').get(received.paymentId);
  if (!payment) throw new Refusal('conflict', 'payment-missing', 'Платеж не найден.');
  const rows = {
    payment,
    allPayments: listOf(business, 'payments'),
    paymentAllocations: listOf(business, 'paymentAllocations'),
    sales: listOf(business, 'sales'),
  };
  const { blockingCode, blockingReason } = previewSettlementVoid(rows).eligibility;
  if (blockingCode) throw new Refusal('conflict', blockingCode, blockingReason ?? blockingCode);
  const money = (payments: typeof received.reversalPayments) =>
    payments
      .map(({ saleId, amount }) => `${saleId}:${amount}`)
      .sort()
      .join();
  const expected = buildSettlementVoidRecords({ ...rows, now: Date.now() });
  if (money(expected.reversalPayments) !== money(received.reversalPayments)) throw staleMoney();
}
