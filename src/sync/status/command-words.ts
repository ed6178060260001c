import type {
  CommandPayload,
  CommandType,
  TypedCommandPayload,
} from '../../domain/commands/command-payloads';
import { formatNumber } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';

/** Whoever has to enter a refused command again must know for whom it was, and how much. */
export interface CommandSubject {
  customerId: string | null;
  amountUzs: number | null;
  name: string | null;
}

/** How a command is told to whoever entered it. */
interface CommandWords<Payload> {
  label: AppShellTextKey | ((payload: Payload) => AppShellTextKey);
  /** How much it is about, in pieces or in lines. */
  quantity?: (payload: Payload, locale: UiLocale) => string;
  /** Of a command that carries no new sale. */
  subject?: (payload: Payload) => Partial<CommandSubject>;
  /** All of them: whoever gives it up has to type them again. */
  lines?: (payload: Payload, locale: UiLocale) => string[];
}

const words: { readonly [Type in CommandType]: CommandWords<CommandPayload<Type>> } = {
  'sale.finalize': {
    label: ({ sale }) =>
      sale.saleType === 'return' ? 'appShell.sync.command.return' : 'appShell.sync.command.sale',
    quantity: ({ saleLines }, locale) => itemsText(saleLines.length, locale),
  },
  'sale.void': {
    label: ({ originalSale }) =>
      originalSale.originType === 'opening-balance'
        ? 'appShell.sync.command.debtVoid'
        : 'appShell.sync.command.saleVoid',
  },
  'sale.replace': {
    label: 'appShell.sync.command.saleCorrection',
    quantity: ({ replacementRecords }, locale) => itemsText(replacementRecords.saleLines.length, locale),
  },
  'sale.correct-customer': { label: 'appShell.sync.command.saleCorrection' },
  'sale.correct-line-variant': { label: 'appShell.sync.command.saleCorrection' },
  'sale.correct-lines': { label: 'appShell.sync.command.saleCorrection' },
  'payment.settle': {
    label: 'appShell.sync.command.debtSettlement',
    subject: ({ payment }) => ({ customerId: payment.customerId, amountUzs: payment.amount }),
  },
  'payment.void-settlement': { label: 'appShell.sync.command.settlementVoid' },
  'payment.credit-payout': {
    label: 'appShell.sync.command.creditPayout',
    subject: ({ payment }) => ({ customerId: payment.customerId, amountUzs: payment.amount }),
  },
  'payment.void-credit-payout': { label: 'appShell.sync.command.creditPayoutVoid' },
  'customer.add-debt': {
    label: 'appShell.sync.command.debtAdd',
    subject: ({ sale }) => ({ customerId: sale.customerId, amountUzs: sale.total }),
  },
  'customer.correct-debt': {
    label: 'appShell.sync.command.debtCorrection',
    subject: ({ replacementSale }) => ({
      customerId: replacementSale.customerId,
      amountUzs: replacementSale.total,
    }),
  },
  'customer.upsert': {
    label: 'appShell.sync.command.customerChange',
    subject: ({ customer }) => ({ name: customer.name }),
  },
  'customer.delete': { label: 'appShell.sync.command.customerChange' },
  'product.save': {
    label: 'appShell.sync.command.productChange',
    subject: ({ product }) => ({ name: product.modelName }),
  },
  'product.save-with-initial-stock': {
    label: 'appShell.sync.command.productChange',
    quantity: ({ initialStock }, locale) =>
      piecesText(sumOf(initialStock.map(({ movement }) => movement.quantityDelta)), locale),
    subject: ({ product }) => ({ name: product.modelName }),
  },
  'product.upsert': {
    label: 'appShell.sync.command.productChange',
    subject: ({ product }) => ({ name: product.modelName }),
  },
  'product.delete': { label: 'appShell.sync.command.productChange' },
  'product.merge': { label: 'appShell.sync.command.change' },
  'sku.upsert': { label: 'appShell.sync.command.productChange' },
  'sku.setActive': { label: 'appShell.sync.command.productChange' },
  'supplier.upsert': {
    label: 'appShell.sync.command.supplierChange',
    subject: ({ supplier }) => ({ name: supplier.name }),
  },
  'purchase.save': {
    label: 'appShell.sync.command.purchase',
    lines: ({ lines }, locale) =>
      lines.map((line) => `${line.modelName} · ${piecesText(line.orderedQuantityPieces, locale)}`),
  },
  'purchase.delete': { label: 'appShell.sync.command.purchaseDelete' },
  'purchase.archive': { label: 'appShell.sync.command.purchaseArchive' },
  'purchase.archive-duplicate': { label: 'appShell.sync.command.purchaseDuplicate' },
  'purchase.receive': {
    label: 'appShell.sync.command.purchaseReceive',
    quantity: ({ line, receipt }, locale) =>
      `${line.modelName} · ${piecesText(receipt.receivedQuantityPieces, locale)}`,
  },
  'purchase.record-shortage': { label: 'appShell.sync.command.purchaseShortage' },
  'purchase.delete-shortage': { label: 'appShell.sync.command.change' },
  'purchase.void-receipt': { label: 'appShell.sync.command.change' },
  'purchase.set-estimated-arrival': { label: 'appShell.sync.command.change' },
  'procurement.correct': { label: 'appShell.sync.command.procurementCorrection' },
  'supplierPayment.create': { label: 'appShell.sync.command.supplierPayment' },
  'supplierPayment.reverse': { label: 'appShell.sync.command.supplierPaymentReverse' },
  'cargo.save': { label: 'appShell.sync.command.change' },
  'cargo.delete': { label: 'appShell.sync.command.change' },
  'inventory.receive': {
    label: 'appShell.sync.command.inventoryReceive',
    quantity: ({ movement }, locale) => piecesText(Math.abs(movement.quantityDelta), locale),
  },
  'inventory.transfer': { label: 'appShell.sync.command.inventoryTransfer' },
  'inventory.adjust': {
    label: 'appShell.sync.command.inventoryAdjust',
    quantity: ({ movements }, locale) =>
      piecesText(sumOf(movements.map(({ quantityDelta }) => Math.abs(quantityDelta))), locale),
  },
  'location.createContainer': { label: 'appShell.sync.command.locationChange' },
  'location.update': { label: 'appShell.sync.command.locationChange' },
  'location.setActive': { label: 'appShell.sync.command.locationChange' },
  'location.delete': { label: 'appShell.sync.command.locationChange' },
  'warehouseMap.saveLevel': { label: 'appShell.sync.command.warehouseMap' },
  'warehouseMap.deleteLevel': { label: 'appShell.sync.command.warehouseMap' },
  'transferDraft.upsert': { label: 'appShell.sync.command.change' },
  'transferDraft.delete': { label: 'appShell.sync.command.change' },
  'transferDraft.execute': { label: 'appShell.sync.command.change' },
  'settings.update-seasons': { label: 'appShell.sync.command.settingsChange' },
  'settings.update-tag-options': { label: 'appShell.sync.command.settingsChange' },
  'expenseCategory.upsert': { label: 'appShell.sync.command.expenseCategory' },
  'expense.create': {
    label: 'appShell.sync.command.expense',
    subject: ({ expense }) => ({ name: expense.categoryLabel, amountUzs: expense.amount }),
  },
  'expense.delete': { label: 'appShell.sync.command.expenseDelete' },
  'draft.upsert': { label: 'appShell.sync.command.draft' },
  'draft.delete': { label: 'appShell.sync.command.draft' },
};

/** A newer version may have left a command here that this one does not know. */
function wordsOf<Type extends CommandType>(type: Type): CommandWords<CommandPayload<Type>> {
  return words[type] ?? { label: 'appShell.sync.command.change' };
}

export function commandTypeLabel<Type extends CommandType>(
  { type, payload }: TypedCommandPayload<Type>,
  locale: UiLocale,
): string {
  const { label } = wordsOf(type);
  return translateAppShellText(locale, typeof label === 'string' ? label : label(payload));
}

/** Null where the number says nothing. */
export function commandQuantityContext<Type extends CommandType>(
  { type, payload }: TypedCommandPayload<Type>,
  locale: UiLocale,
): string | null {
  return wordsOf(type).quantity?.(payload, locale) ?? null;
}

export function readCommandSubject<Type extends CommandType>({
  type,
  payload,
}: TypedCommandPayload<Type>): CommandSubject {
  return { customerId: null, amountUzs: null, name: null, ...wordsOf(type).subject?.(payload) };
}

export function commandLineTexts<Type extends CommandType>(
  { type, payload }: TypedCommandPayload<Type>,
  locale: UiLocale,
): string[] {
  return wordsOf(type).lines?.(payload, locale) ?? [];
}

const sumOf = (quantities: readonly number[]) => quantities.reduce((sum, quantity) => sum + quantity, 0);

function itemsText(count: number, locale: UiLocale): string {
  return translateAppShellText(locale, 'appShell.sync.context.items', { count: formatNumber(count, locale) });
}

export function piecesText(count: number, locale: UiLocale): string {
  return translateAppShellText(locale, 'appShell.sync.context.pieces', {
    count: formatNumber(count, locale),
  });
}
