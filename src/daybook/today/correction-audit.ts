// What a corrected sale says otherwise than the sale it replaces.
import { buildStaffNameDirectory, formatFinalizedBy } from '../../accounting/ledger/finalizer';
import { translateSaleRecordText } from '../../accounting/ledger/sale-record-texts';
import { customerNamer } from '../../accounting/report/customer-names';
import { pieceQuantityLabel } from '../../accounting/report/report-labels';
import { addToSum, groupBy, isSameList } from '../../domain/collections';
import { formatDayKey, formatTime } from '../../domain/format/dates';
import { subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { formatMoneyAmount, sumMoneyAmounts } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import type { Customer } from '../../domain/records/customers';
import { lineDisplayLabel } from '../../domain/records/names';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { BusinessStaffProfile } from '../../domain/records/staff';
import type { UiLocale } from '../../domain/text/translate';
import { correctionUnitForms, translateTodayText } from './today-texts';

export interface CorrectionEdit {
  /** The goods, or the field: "customer", "discount". */
  id: string;
  kind: 'item-changed' | 'item-added' | 'item-removed' | 'field';
  label: string;
  beforeLabel: string | null;
  afterLabel: string | null;
  beforeTotalLabel: string | null;
  afterTotalLabel: string | null;
}

export interface CorrectionTotalChange {
  id: 'total' | 'paid' | 'debt';
  label: string;
  beforeLabel: string;
  afterLabel: string;
}

export interface CorrectionAudit {
  editCountLabel: string;
  correctedByLabel: string;
  correctedAtLabel: string;
  sourceTimeLabel: string;
  /** Null when the source does not say who made it. */
  sourceFinalizerLabel: string | null;
  edits: readonly CorrectionEdit[];
  totalChanges: readonly CorrectionTotalChange[];
}

export interface CorrectionAuditInput {
  source: Sale;
  replacement: Sale;
  sourceLines: readonly SaleLine[];
  replacementLines: readonly SaleLine[];
  customers: readonly Customer[];
  staffProfiles: readonly BusinessStaffProfile[];
  locale: UiLocale;
}

export function buildCorrectionAudit({
  source,
  replacement,
  sourceLines,
  replacementLines,
  customers,
  staffProfiles,
  locale,
}: CorrectionAuditInput): CorrectionAudit {
  const staffNames = buildStaffNameDirectory(staffProfiles);
  const edits = [
    ...diffCorrectionItems(sourceLines, replacementLines, locale),
    ...diffCorrectionFields(source, replacement, customers, locale),
  ];
  return {
    editCountLabel:
      edits.length === 0
        ? translateTodayText(locale, 'today.correction.change.none')
        : formatCount(edits.length, locale, correctionUnitForms),
    correctedByLabel: formatFinalizedBy(replacement, staffNames, locale),
    correctedAtLabel: formatTime(replacement.finalizedAt),
    sourceTimeLabel: formatTime(source.finalizedAt),
    sourceFinalizerLabel: source.finalizedByUsername ? formatFinalizedBy(source, staffNames, locale) : null,
    edits,
    totalChanges: diffCorrectionTotals(source, replacement, locale),
  };
}

interface CorrectionLineGroup {
  itemLabel: string;
  quantity: number;
  total: number;
  /** The cheapest first. */
  quantitiesByPrice: readonly (readonly [price: number, quantity: number])[];
}

/** However the lines were split, goods of one variant and colour note are one item. */
export function groupCorrectionLines(lines: readonly SaleLine[]): Map<string, CorrectionLineGroup> {
  const groups = groupBy(lines, ({ variantId, colorNote }) => `${variantId}\0${colorNote?.trim() ?? ''}`);
  return new Map([...groups].map(([key, group]) => [key, correctionLineGroup(group)]));
}

function correctionLineGroup(lines: readonly SaleLine[]): CorrectionLineGroup {
  const colorNote = lines[0]?.colorNote?.trim();
  const itemLabel = lines[0]?.itemLabel ?? '';
  const quantitiesByPrice = new Map<number, number>();
  for (const { finalUnitPrice, quantity } of lines) {
    addToSum(quantitiesByPrice, finalUnitPrice, quantity, 'Corrected quantity at a price');
  }
  return {
    itemLabel: lineDisplayLabel({ itemLabel, colorNote }),
    quantity: sumSafeIntegers(
      lines.map(({ quantity }) => quantity),
      'Corrected quantity',
    ),
    total: sumMoneyAmounts(lines.map(({ lineTotal }) => lineTotal)),
    quantitiesByPrice: [...quantitiesByPrice].sort(([left], [right]) => left - right),
  };
}

export function diffCorrectionItems(
  sourceLines: readonly SaleLine[],
  replacementLines: readonly SaleLine[],
  locale: UiLocale,
): CorrectionEdit[] {
  const before = groupCorrectionLines(sourceLines);
  const after = groupCorrectionLines(replacementLines);
  const keys = new Set([...before.keys(), ...after.keys()]);
  return [...keys].flatMap((key) => itemEdit(key, before.get(key), after.get(key), locale) ?? []);
}

function itemEdit(
  id: string,
  before: CorrectionLineGroup | undefined,
  after: CorrectionLineGroup | undefined,
  locale: UiLocale,
): CorrectionEdit | null {
  const shown = before && after ? changedFacts(before, after) : { quantity: true, prices: true };
  if (shown === null) return null;
  const textOf = (group: CorrectionLineGroup | undefined) => (group ? goodsText(group, shown, locale) : null);
  const totalOf = (group: CorrectionLineGroup | undefined) =>
    group ? formatMoneyAmount(group.total, locale) : null;
  return {
    id,
    kind: before && after ? 'item-changed' : after ? 'item-added' : 'item-removed',
    label:
      after?.itemLabel || before?.itemLabel || translateTodayText(locale, 'today.correction.item.fallback'),
    beforeLabel: textOf(before),
    afterLabel: textOf(after),
    beforeTotalLabel: totalOf(before),
    afterTotalLabel: totalOf(after),
  };
}

interface ShownFacts {
  quantity: boolean;
  prices: boolean;
}

/** Null when the item was sold as before. */
function changedFacts(before: CorrectionLineGroup, after: CorrectionLineGroup): ShownFacts | null {
  const hasNewQuantity = before.quantity !== after.quantity;
  const hasNewBreakdown = !isSameList(before.quantitiesByPrice.flat(), after.quantitiesByPrice.flat());
  if (!hasNewQuantity && !hasNewBreakdown && before.total === after.total) return null;
  const hasNewPrices = hasNewQuantity ? !isSameList(pricesOf(before), pricesOf(after)) : hasNewBreakdown;
  return { quantity: hasNewQuantity || !hasNewPrices, prices: hasNewPrices };
}

function pricesOf({ quantitiesByPrice }: CorrectionLineGroup): number[] {
  return quantitiesByPrice.map(([price]) => price);
}

function goodsText(group: CorrectionLineGroup, shown: ShownFacts, locale: UiLocale): string {
  const quantity = shown.quantity && pieceQuantityLabel(group.quantity, locale);
  const prices = shown.prices && pricesText(group, locale);
  return [quantity, prices].filter(Boolean).join(' ');
}

function pricesText({ quantitiesByPrice }: CorrectionLineGroup, locale: UiLocale): string {
  const parts = quantitiesByPrice.map(([price, quantity]) => ({
    price: formatMoneyAmount(price, locale),
    quantity: pieceQuantityLabel(quantity, locale),
  }));
  const [first, ...others] = parts;
  if (first && others.length === 0) {
    return translateTodayText(locale, 'today.correction.item.priceAt', { price: first.price });
  }
  return parts.map(({ price, quantity }) => `${quantity} × ${price}`).join(' + ');
}

export function diffCorrectionFields(
  source: Sale,
  replacement: Sale,
  customers: readonly Customer[],
  locale: UiLocale,
): CorrectionEdit[] {
  const customerNameOf = customerNamer(customers, locale);
  const noComment = translateTodayText(locale, 'today.correction.value.noComment');

  function fieldEdit<Value>(
    id: string,
    field: 'customer' | 'saleType' | 'dayKey' | 'discount' | 'note',
    partOf: (sale: Sale) => Value,
    textOf: (value: Value) => string,
  ): CorrectionEdit[] {
    const [before, after] = [partOf(source), partOf(replacement)];
    if (before === after) return [];
    return [
      {
        id,
        kind: 'field',
        label: translateTodayText(locale, `today.correction.field.${field}`),
        beforeLabel: textOf(before),
        afterLabel: textOf(after),
        beforeTotalLabel: null,
        afterTotalLabel: null,
      },
    ];
  }

  return [
    ...fieldEdit('customer', 'customer', ({ customerId }) => customerId, customerNameOf),
    ...fieldEdit(
      'sale-type',
      'saleType',
      ({ saleType }) => saleType,
      (saleType) => translateSaleRecordText(locale, `sales.type.${saleType}`),
    ),
    ...fieldEdit(
      'day-key',
      'dayKey',
      ({ dayKey }) => dayKey,
      (dayKey) => formatDayKey(dayKey, locale),
    ),
    ...fieldEdit('discount', 'discount', discountOf, (discount) => formatMoneyAmount(discount, locale)),
    ...fieldEdit(
      'note',
      'note',
      ({ note }) => note?.trim() ?? '',
      (note) => note || noComment,
    ),
  ];
}

function discountOf({ subtotal, total }: Sale): number {
  return Math.max(subtractSafeIntegers(subtotal, total, 'Corrected discount'), 0);
}

/** As each sale was made, whatever has been paid since. */
export function diffCorrectionTotals(
  source: Sale,
  replacement: Sale,
  locale: UiLocale,
): CorrectionTotalChange[] {
  const changes = [
    { id: 'total', before: source.total, after: replacement.total },
    { id: 'paid', before: source.paidTotal, after: replacement.paidTotal },
    { id: 'debt', before: source.debtRemaining, after: replacement.debtRemaining },
  ] as const;
  return changes
    .filter(({ before, after }) => before !== after)
    .map(({ id, before, after }) => ({
      id,
      label: translateTodayText(locale, `today.correction.field.${id}`),
      beforeLabel: formatMoneyAmount(before, locale),
      afterLabel: formatMoneyAmount(after, locale),
    }));
}
