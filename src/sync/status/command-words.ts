import { groupBy } from '../../domain/collections';
import {
  type CommandPayload,
  type CommandType,
  commandKinds,
  type TypedCommandPayload,
} from '../../domain/commands/command-payloads';
import { monthNames } from '../../domain/format/dates';
import { sumMoneyAmounts } from '../../domain/format/money';
import { formatVariantLabel, readVariantSizeText } from '../../domain/records/names';
import type { Payment } from '../../domain/records/payments';
import { type ProcurementCargo, type PurchaseLine, supplierSchema } from '../../domain/records/procurement';
import { decodeProductTags } from '../../domain/records/product-tags';
import {
  type GarmentType,
  garmentTypeSchema,
  type Product,
  type ProductVariant,
} from '../../domain/records/products';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { StockMovement } from '../../domain/records/stock';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import {
  type WarehouseMapCell,
  type WarehouseMapLevel,
  warehouseMapLevelSchema,
} from '../../domain/records/warehouse-map';
import { translateGarmentText } from '../../domain/text/garment-texts';
import {
  labelForAdjustmentReason,
  labelForCargoKind,
  labelForPaymentMethod,
  labelForVoidReason,
} from '../../domain/text/labels';
import type { UiLocale } from '../../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';
import type { CardLine, CardWriter } from './card-writer';

/** Stands out on the card. */
export interface CommandSubject {
  customerId: string | null;
  total: string | null;
}

/** How a command is told to whoever entered it: enough to know it again, and to enter it again. */
interface CommandWords<Payload> {
  label: AppShellTextKey | ((payload: Payload, isNewRecord: boolean) => AppShellTextKey);
  /** What it is about comes first: elsewhere there is room for this line alone. */
  lines: (payload: Payload, say: CardWriter, basis: unknown) => readonly CardLine[];
  subject?: (payload: Payload, say: CardWriter) => Partial<CommandSubject>;
}

/** What was sold is read from any payload, however old. */
const toldBySummary = () => [];

const words: { readonly [Type in CommandType]: CommandWords<CommandPayload<Type>> } = {
  'sale.finalize': {
    label: ({ sale }) =>
      sale.saleType === 'return' ? 'appShell.sync.command.return' : 'appShell.sync.command.sale',
    lines: toldBySummary,
  },
  'sale.replace': {
    label: 'appShell.sync.command.saleCorrection',
    lines: toldBySummary,
  },
  'sale.void': {
    label: ({ originalSale }) => `appShell.sync.command.${kindOfSale(originalSale)}Void` as const,
    lines: ({ originalSale, reversalSaleLines }, say) => [
      [say.fact(`${kindOfSale(originalSale)}Of`, say.day(originalSale.dayKey))],
      ...soldGoods(reversalSaleLines, say),
      [
        originalSale.voidReason &&
          say.fact('reason', labelForVoidReason(originalSale.voidReason, say.locale)),
      ],
    ],
    subject: ({ originalSale }, say) => subjectOfSale(originalSale, say),
  },
  'sale.correct-customer': {
    label: 'appShell.sync.command.saleCorrection',
    lines: ({ sale }, say) => [[say.fact('saleOf', say.day(sale.dayKey))]],
    subject: ({ sale }, say) => subjectOfSale(sale, say),
  },
  'sale.correct-line-variant': {
    label: 'appShell.sync.command.saleCorrection',
    lines: ({ saleLine }, say) => soldGoods([saleLine], say),
    subject: ({ sale }, say) => subjectOfSale(sale, say),
  },
  'sale.correct-lines': {
    label: 'appShell.sync.command.saleCorrection',
    lines: ({ saleLines }, say) => soldGoods(saleLines, say),
    subject: ({ sale }, say) => subjectOfSale(sale, say),
  },
  'payment.settle': {
    label: 'appShell.sync.command.debtSettlement',
    lines: ({ payment }, say) => paymentLines(payment, say),
    subject: ({ payment }, say) => subjectOfPayments([payment], say),
  },
  'payment.void-settlement': {
    label: 'appShell.sync.command.settlementVoid',
    lines: ({ reversalPayments: [reversal] }, say) => [
      [reversal && say.fact('settlementOf', say.day(reversal.dayKey))],
    ],
    subject: ({ reversalPayments }, say) => subjectOfPayments(reversalPayments, say),
  },
  'payment.credit-payout': {
    label: 'appShell.sync.command.creditPayout',
    lines: ({ payment }, say) => paymentLines(payment, say),
    subject: ({ payment }, say) => subjectOfPayments([payment], say),
  },
  'payment.void-credit-payout': {
    label: 'appShell.sync.command.creditPayoutVoid',
    lines: ({ reversalPayment }, say) => [[say.fact('payoutOf', say.day(reversalPayment.dayKey))]],
    subject: ({ reversalPayment }, say) => subjectOfPayments([reversalPayment], say),
  },
  'customer.add-debt': {
    label: 'appShell.sync.command.debtAdd',
    lines: ({ sale }, say) => [[say.fact('day', say.day(sale.dayKey))], [say.fact('note', sale.note)]],
    subject: ({ sale }, say) => subjectOfSale(sale, say),
  },
  'customer.correct-debt': {
    label: 'appShell.sync.command.debtCorrection',
    lines: ({ voidRecords: { originalSale } }, say) => [
      [say.fact('debtOf', say.day(originalSale.dayKey))],
      [say.fact('before', say.money(originalSale.total))],
    ],
    subject: ({ replacementSale }, say) => subjectOfSale(replacementSale, say),
  },
  'customer.upsert': {
    label: (_, isNew) => `appShell.sync.command.${isNew ? 'customerNew' : 'customerChange'}`,
    lines: ({ customer }, say) => [
      [customer.name],
      [say.fact('phone', customer.phone)],
      [say.fact('shop', customer.shopName)],
    ],
  },
  'customer.delete': {
    label: 'appShell.sync.command.customerDelete',
    lines: ({ customerId }, say) => [[nameOrGone(say.recordOf('customers', customerId)?.name, say)]],
  },
  'product.save': {
    label: (_, isNew) => `appShell.sync.command.${isNew ? 'productNew' : 'productChange'}`,
    lines: ({ product, variants }, say, basis) => [
      ...productLines(product, say),
      ...variants
        .filter((variant) => variant.updatedAt !== openedRow(variant, basis)?.updatedAt)
        .map((variant) => variantFacts(variant, say, basis)),
    ],
  },
  'product.save-with-initial-stock': {
    label: (_, isNew) => `appShell.sync.command.${isNew ? 'productNew' : 'productChange'}`,
    lines: ({ product, variants, initialStock }, say) => [
      ...productLines(product, say),
      ...variants.flatMap((variant) => [
        variantFacts(variant, say),
        ...initialStock
          .filter(({ movement }) => movement.variantId === variant.id)
          .map(({ movement }) => [say.place(movement.locationId), say.pieces(movement.quantityDelta)]),
      ]),
    ],
  },
  'product.upsert': {
    label: 'appShell.sync.command.productChange',
    lines: ({ product }, say) => productLines(product, say),
  },
  'product.delete': {
    label: 'appShell.sync.command.productDelete',
    lines: ({ productId }, say) => [[nameOrGone(say.recordOf('products', productId)?.modelName, say)]],
  },
  'product.merge': {
    label: 'appShell.sync.command.productMerge',
    lines: ({ sourceProduct, deletedProductId, targetProduct }, say) => [
      [nameOrGone((sourceProduct ?? say.recordOf('products', deletedProductId))?.modelName, say)],
      [say.fact('mergedInto', targetProduct.modelName)],
    ],
  },
  'sku.upsert': {
    label: 'appShell.sync.command.productChange',
    lines: ({ variant }, say, basis) => [[say.variant(variant)], variantPrices(variant, say, basis)],
  },
  'sku.setActive': {
    label: 'appShell.sync.command.productChange',
    lines: ({ variant }, say) => [
      [say.variant(variant)],
      [say.text(variant.isActive ? 'appShell.state.unarchived' : 'appShell.state.archived')],
    ],
  },
  'supplier.upsert': {
    label: (_, isNew) => `appShell.sync.command.${isNew ? 'supplierNew' : 'supplierChange'}`,
    lines: ({ supplier }, say) => [[supplier.name, supplier.currency], [say.fact('note', supplier.note)]],
  },
  'purchase.save': {
    label: 'appShell.sync.command.purchase',
    lines: ({ purchase, lines }, say, basis) => [
      say.purchase(purchase),
      ...lines.map((line) => orderedGoods(line, purchase.supplierId, say, basis)),
      [say.fact('note', purchase.note)],
    ],
  },
  'purchase.delete': {
    label: 'appShell.sync.command.purchaseDelete',
    lines: ({ purchaseId }, say) => {
      const purchase = say.recordOf('purchases', purchaseId);
      return [purchase ? say.purchase(purchase) : [nameOrGone(null, say)]];
    },
  },
  'purchase.archive': {
    label: 'appShell.sync.command.purchaseArchive',
    lines: ({ purchase }, say) => [say.purchase(purchase), [say.fact('reason', purchase.archiveReason)]],
  },
  'purchase.archive-duplicate': {
    label: 'appShell.sync.command.purchaseDuplicate',
    lines: ({ purchase }, say) => [say.purchase(purchase), [say.fact('reason', purchase.archiveReason)]],
  },
  'purchase.receive': {
    label: 'appShell.sync.command.purchaseReceive',
    lines: ({ purchase, line, receipt }, say) => [
      [line.modelName, line.color, say.pieces(receipt.receivedQuantityPieces)],
      say.purchase(purchase),
      [receipt.locationId && say.fact('place', say.place(receipt.locationId))],
      [
        say.fact('price', say.localMoney(receipt.actualUnitPriceLocal, purchase.supplierId)),
        receipt.cargoUsdPerUnit > 0 && say.fact('cargoPrice', say.dollars(receipt.cargoUsdPerUnit)),
      ],
      [
        say.fact('cost', say.money(receipt.finalUnitCostUzs)),
        say.fact('wholesale', say.money(receipt.wholesalePriceUzs)),
        say.fact('retail', say.money(receipt.retailPriceUzs)),
      ],
      [say.fact('note', receipt.note)],
    ],
  },
  'purchase.void-receipt': {
    label: 'appShell.sync.command.receiptVoid',
    lines: ({ purchase, receipt }, say) => [
      [...lineGoods(receipt, say), say.pieces(receipt.receivedQuantityPieces)],
      say.purchase(purchase),
    ],
  },
  'purchase.record-shortage': {
    label: 'appShell.sync.command.purchaseShortage',
    lines: ({ purchase, shortage }, say) => [
      [...lineGoods(shortage, say), say.pieces(shortage.quantityPieces)],
      say.purchase(purchase),
      [say.fact('note', shortage.note)],
    ],
  },
  'purchase.delete-shortage': {
    label: 'appShell.sync.command.shortageDelete',
    lines: ({ purchase, shortageId }, say) => {
      const shortage = say.recordOf('purchaseShortages', shortageId);
      return [
        shortage
          ? [...lineGoods(shortage, say), say.pieces(shortage.quantityPieces)]
          : [nameOrGone(null, say)],
        say.purchase(purchase),
      ];
    },
  },
  'purchase.set-estimated-arrival': {
    label: 'appShell.sync.command.estimatedArrival',
    lines: ({ purchase }, say) => [
      say.purchase(purchase),
      [arrivalText(purchase, say) ?? say.text('appShell.state.noArrivalDay')],
    ],
  },
  'procurement.correct': {
    label: 'appShell.sync.command.procurementCorrection',
    lines: ({ purchase, correction }, say) => [
      [
        ...lineGoods(correction, say),
        correction.quantityDeltaPieces !== 0 && say.pieces(correction.quantityDeltaPieces),
        correction.amountLocalDelta !== 0 && say.localMoney(correction.amountLocalDelta, purchase.supplierId),
      ],
      say.purchase(purchase),
      [correction.locationId && say.fact('place', say.place(correction.locationId))],
      [say.fact('note', correction.note)],
    ],
  },
  'supplierPayment.create': {
    label: 'appShell.sync.command.supplierPayment',
    lines: ({ supplierPayment: { supplierId, dayKey, note } }, say) => [
      [say.supplier(supplierId)],
      [say.fact('day', say.day(dayKey))],
      [say.fact('note', note)],
    ],
    subject: ({ supplierPayment: { amountLocal, supplierId } }, say) => ({
      total: say.localMoney(amountLocal, supplierId),
    }),
  },
  'supplierPayment.reverse': {
    label: 'appShell.sync.command.supplierPaymentReverse',
    lines: ({ reversalPayment: { supplierId, note } }, say) => [
      [say.supplier(supplierId)],
      [say.fact('note', note)],
    ],
    subject: ({ reversalPayment: { amountLocal, supplierId } }, say) => ({
      total: say.localMoney(amountLocal, supplierId),
    }),
  },
  'cargo.save': {
    label: 'appShell.sync.command.cargo',
    lines: ({ cargo, items }, say) => [
      cargoFacts(cargo, say),
      ...items.map((item) => [...lineGoods(item, say), say.pieces(item.allocatedQuantityPieces)]),
      [cargo.totalCostUsd > 0 && say.fact('cargoCost', say.dollars(cargo.totalCostUsd))],
      [arrivalText(cargo, say)],
      [say.fact('note', cargo.note)],
    ],
  },
  'cargo.delete': {
    label: 'appShell.sync.command.cargoDelete',
    lines: ({ cargoId }, say) => {
      const cargo = say.recordOf('procurementCargoes', cargoId);
      return [cargo ? cargoFacts(cargo, say) : [nameOrGone(null, say)]];
    },
  },
  'inventory.receive': {
    label: 'appShell.sync.command.inventoryReceive',
    lines: ({ variant, movement, lot }, say) => [
      [say.variant(variant), say.pieces(movement.quantityDelta)],
      [say.fact('place', say.place(movement.locationId))],
      [say.fact('cost', say.money(lot.unitCost))],
      [say.fact('note', movement.note)],
    ],
  },
  'inventory.transfer': {
    label: 'appShell.sync.command.inventoryTransfer',
    lines: ({ movements }, say) => movedGoods(movements, say),
  },
  'inventory.adjust': {
    label: 'appShell.sync.command.inventoryAdjust',
    lines: ({ movements: [counted], observedOnHand }, say) =>
      counted
        ? [
            [say.goods(counted.variantId)],
            [say.fact('place', say.place(counted.locationId))],
            [
              say.fact('counted', say.pieces(counted.countedOnHand ?? 0)),
              observedOnHand !== undefined && say.fact('before', say.pieces(observedOnHand)),
            ],
            [counted.reason && say.fact('reason', labelForAdjustmentReason(counted.reason, say.locale))],
            [say.fact('note', counted.note)],
          ]
        : [],
  },
  'location.createContainer': {
    label: 'appShell.sync.command.locationNew',
    lines: ({ location }) => [[location.label]],
  },
  'location.update': {
    label: 'appShell.sync.command.locationChange',
    lines: ({ location }) => [[location.label]],
  },
  'location.setActive': {
    label: 'appShell.sync.command.locationChange',
    lines: ({ location }, say) => [
      [location.label],
      [say.text(location.isActive ? 'appShell.state.placeActive' : 'appShell.state.placeHidden')],
    ],
  },
  'location.delete': {
    label: 'appShell.sync.command.locationDelete',
    lines: ({ locationId }, say) => [[nameOrGone(say.recordOf('stockLocations', locationId)?.label, say)]],
  },
  'warehouseMap.saveLevel': {
    label: 'appShell.sync.command.warehouseMap',
    lines: ({ level }, say, basis) => [mapLevelFacts(level, say), ...placedGoods(level, basis, say)],
  },
  'warehouseMap.deleteLevel': {
    label: 'appShell.sync.command.mapLevelDelete',
    lines: ({ levelId }, say) => {
      const level = say.recordOf('warehouseMapLevels', levelId);
      return [level ? mapLevelFacts(level, say) : [nameOrGone(null, say)]];
    },
  },
  'transferDraft.upsert': {
    label: 'appShell.sync.command.transferList',
    lines: ({ draft }, say) => transferListLines(draft, say),
  },
  'transferDraft.delete': {
    label: 'appShell.sync.command.transferListDelete',
    lines: ({ draftId }, say) => [[nameOrGone(say.recordOf('transferDrafts', draftId)?.title, say)]],
  },
  'transferDraft.execute': {
    label: 'appShell.sync.command.transferListExecute',
    lines: ({ draft }, say) => transferListLines(draft, say),
  },
  'settings.update-seasons': {
    label: 'appShell.sync.command.settingsChange',
    lines: ({ appSettings: { seasonSellingMonths } }, say) =>
      (['winter', 'demi', 'summer'] as const).map((season) => [
        translateGarmentText(say.locale, `mobileProductAttributes.season.${season}`),
        seasonSellingMonths[season].map((month) => monthNames[say.locale][month - 1]).join(', '),
      ]),
  },
  'settings.update-tag-options': {
    label: 'appShell.sync.command.settingsChange',
    lines: ({ change: { group, value, hidden } }, say) => {
      const type = group === 'garmentType' ? garmentTypeSchema.safeParse(value).data : undefined;
      return [
        [say.fact(hidden ? 'tagHidden' : 'tagShown', type ? garmentTypeText(type, say.locale) : value)],
      ];
    },
  },
  'expenseCategory.upsert': {
    label: 'appShell.sync.command.expenseCategory',
    lines: ({ category }, say) => [
      [category.label],
      [!category.isActive && say.text('appShell.state.archived')],
    ],
  },
  'expense.create': {
    label: 'appShell.sync.command.expense',
    lines: ({ expense: { categoryLabel, dayKey, note } }, say) => [
      [categoryLabel],
      [say.fact('day', say.day(dayKey))],
      [say.fact('note', note)],
    ],
    subject: ({ expense }, say) => ({ total: say.money(expense.amount) }),
  },
  'expense.delete': {
    label: 'appShell.sync.command.expenseDelete',
    lines: ({ expenseId }, say) => {
      const expense = say.recordOf('expenses', expenseId);
      return [
        expense ? [expense.categoryLabel, say.money(expense.amount)] : [nameOrGone(null, say)],
        [expense && say.fact('day', say.day(expense.dayKey))],
      ];
    },
  },
  'draft.upsert': {
    label: 'appShell.sync.command.draft',
    lines: ({ draft }, say) => soldGoods(draft.lines, say),
    subject: ({ draft }, say) => subjectOfSale(draft, say),
  },
  'draft.delete': {
    label: 'appShell.sync.command.draft',
    lines: ({ draftId }, say) => soldGoods(say.recordOf('saleDrafts', draftId)?.lines ?? [], say),
  },
};

/** A newer version may have left a command here that this one does not know. */
function wordsOf<Type extends CommandType>(type: Type): CommandWords<CommandPayload<Type>> {
  return words[type] ?? { label: 'appShell.sync.command.change', lines: () => [] };
}

export function commandTypeLabel<Type extends CommandType>(
  { type, payload, baseUpdatedAt }: TypedCommandPayload<Type> & { baseUpdatedAt?: number | null },
  locale: UiLocale,
): string {
  const { label } = wordsOf(type);
  const isNewRecord = (baseUpdatedAt ?? null) === null;
  return translateAppShellText(locale, typeof label === 'string' ? label : label(payload, isNewRecord));
}

/** What another version has stored and this one cannot read is told by its kind alone. */
export function commandDetails<Type extends CommandType>(
  { type, payload }: TypedCommandPayload<Type>,
  say: CardWriter,
  /** What it was made over, where that was kept. */
  basis?: unknown,
): CommandSubject & { lines: readonly CardLine[] } {
  const told = { customerId: null, total: null, lines: [] };
  const read = commandKinds[type]?.payload.safeParse(payload).data;
  if (!read) return told;
  const { lines, subject } = wordsOf(type);
  return { ...told, lines: lines(read, say, basis), ...subject?.(read, say) };
}

type SoldLine = Pick<SaleLine, 'itemLabel' | 'colorNote' | 'quantity'>;

function soldGoods(lines: readonly SoldLine[], say: CardWriter): CardLine[] {
  return lines.map(({ itemLabel, colorNote, quantity }) => [itemLabel, colorNote, say.pieces(quantity)]);
}

function kindOfSale({ originType, saleType }: Sale): 'debt' | 'return' | 'sale' {
  if (originType === 'opening-balance') return 'debt';
  return saleType === 'return' ? 'return' : 'sale';
}

function subjectOfSale({ customerId, total }: Pick<Sale, 'customerId' | 'total'>, say: CardWriter) {
  return { customerId, total: say.money(total) };
}

function subjectOfPayments(payments: readonly Payment[], say: CardWriter): Partial<CommandSubject> {
  const total = say.money(sumMoneyAmounts(payments.map(({ amount }) => amount)));
  return { customerId: payments[0]?.customerId ?? null, total };
}

function paymentLines({ method, dayKey, note }: Payment, say: CardWriter): CardLine[] {
  return [
    [labelForPaymentMethod(method, null, say.locale)],
    [say.fact('day', say.day(dayKey))],
    [say.fact('note', note)],
  ];
}

/** A deletion names its record by id alone. */
function nameOrGone(name: string | null | undefined, say: CardWriter): string {
  return name ?? say.text('appShell.unknown.record');
}

function productLines(product: Product, say: CardWriter): CardLine[] {
  const { seasons = [], garmentType, sizeRuns = [], tags } = product;
  return [
    [product.modelName, product.category],
    [say.fact('colors', product.colors.join(', '))],
    [
      ...seasons.map((season) =>
        translateGarmentText(say.locale, `mobileProductAttributes.season.${season}`),
      ),
      garmentType && garmentTypeText(garmentType, say.locale),
      ...sizeRuns,
      ...Object.values(decodeProductTags(tags)).flat(),
    ],
    [say.fact('note', product.notes)],
  ];
}

function garmentTypeText(type: GarmentType, locale: UiLocale): string {
  return translateGarmentText(locale, `mobileProductAttributes.type.${type}`);
}

function variantFacts(variant: ProductVariant, say: CardWriter, basis?: unknown): CardLine {
  const label = formatVariantLabel(variant.color, readVariantSizeText(variant));
  return [label, ...variantPrices(variant, say, basis)];
}

/** Of an edit only what it changes: another price may be newer than the one that it was made over. */
function variantPrices(variant: ProductVariant, say: CardWriter, basis: unknown): CardLine {
  const { defaultUnitCost, piecesPerPack } = variant;
  const opened = openedRow(variant, basis);
  const isChanged = (name: keyof ProductVariant) => variant[name] !== opened?.[name];
  return [
    isChanged('defaultUnitCost') && defaultUnitCost > 0 && say.fact('cost', say.money(defaultUnitCost)),
    isChanged('defaultWholesalePrice') && say.fact('wholesale', say.money(variant.defaultWholesalePrice)),
    isChanged('defaultRetailPrice') && say.fact('retail', say.money(variant.defaultRetailPrice)),
    isChanged('piecesPerPack') && piecesPerPack !== null && say.fact('pack', say.pieces(piecesPerPack)),
  ];
}

function openedRow({ id }: ProductVariant, basis: unknown): ProductVariant | undefined {
  const rows: readonly ProductVariant[] = Array.isArray(basis) ? basis : [];
  return rows.find((row) => row.id === id);
}

function orderedGoods(line: PurchaseLine, supplierId: string, say: CardWriter, basis: unknown): CardLine {
  // A new purchase is made over its supplier, who may be paid in other money by now.
  const typedFor = supplierSchema.safeParse(basis).data;
  return [
    line.modelName,
    line.color,
    line.sizeRangeText,
    say.pieces(line.orderedQuantityPieces),
    say.localMoney(line.orderedUnitPriceLocal, supplierId, typedFor?.currency),
  ];
}

/** What was ordered in the line that a record of its history belongs to. */
function lineGoods({ purchaseLineId }: { purchaseLineId: string }, say: CardWriter): CardLine {
  const line = say.recordOf('purchaseLines', purchaseLineId);
  return [nameOrGone(line?.modelName, say), line?.color];
}

function cargoFacts({ cargoKind, label }: ProcurementCargo, say: CardWriter): CardLine {
  return [labelForCargoKind(cargoKind, say.locale), label];
}

function arrivalText(
  { estimatedArrivalDayKey }: { estimatedArrivalDayKey: string | null },
  say: CardWriter,
): string | null {
  return estimatedArrivalDayKey && say.fact('expected', say.day(estimatedArrivalDayKey));
}

function mapLevelFacts({ locationId, label }: WarehouseMapLevel, say: CardWriter): CardLine {
  return [say.place(locationId), say.fact('mapLevel', label)];
}

/** What was put on the map and what was taken off it: a level is saved whole. */
function placedGoods(level: WarehouseMapLevel, basis: unknown, say: CardWriter): CardLine[] {
  const opened = warehouseMapLevelSchema.safeParse(basis).data;
  if (!opened) return [];
  const placesOf = ({ cells }: { cells: readonly WarehouseMapCell[] }) =>
    cells.flatMap(({ row, column, variantIds }) =>
      variantIds.map((id) => {
        const place = say.text('appShell.fact.mapPlace', { row: row + 1, column: column + 1 });
        return { key: `${place} ${id}`, id, place };
      }),
    );
  const [before, after] = [placesOf(opened), placesOf(level)];
  const missingIn = (places: typeof after) => {
    const keys = new Set(places.map(({ key }) => key));
    return ({ key }: { key: string }) => !keys.has(key);
  };
  return [
    ...after.filter(missingIn(before)).map(({ id, place }) => [say.goods(id), place]),
    ...before.filter(missingIn(after)).map(({ id, place }) => [say.goods(id), say.fact('takenFrom', place)]),
  ];
}

/** Pieces of several lots go together. */
function movedGoods(movements: readonly StockMovement[], say: CardWriter): CardLine[] {
  return [...groupBy(movements, ({ variantId }) => variantId)].map(([variantId, moved]) => {
    const came = moved.filter(({ quantityDelta }) => quantityDelta > 0);
    const [from, to] = [moved.find(({ quantityDelta }) => quantityDelta < 0), came[0]];
    return [
      say.goods(variantId),
      from && to && routeText(from.locationId, to.locationId, say),
      say.pieces(came.reduce((sum, { quantityDelta }) => sum + quantityDelta, 0)),
    ];
  });
}

function transferListLines({ title, lines, note }: TransferDraft, say: CardWriter): CardLine[] {
  return [
    [title],
    ...lines.map(({ variantId, fromLocationId, toLocationId, quantity }) => [
      say.goods(variantId),
      routeText(fromLocationId, toLocationId, say),
      say.pieces(quantity),
    ]),
    [say.fact('note', note)],
  ];
}

function routeText(fromLocationId: string, toLocationId: string, say: CardWriter): string {
  return `${say.place(fromLocationId)} → ${say.place(toLocationId)}`;
}
