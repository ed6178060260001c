import type { SyncMutation } from '../../domain/commands/sync-records';
import type { SyncCommand } from '../../domain/commands/wire';
import { formatDate, formatTime } from '../../domain/format/dates';
import { toDayKey } from '../../domain/format/days';
import { formatUzsAmount } from '../../domain/format/money';
import { formatNumber, intlLocaleTags } from '../../domain/format/numbers';
import { labelForPaymentMethod, labelForSaleType } from '../../domain/text/labels';
import type { UiLocale } from '../../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';
import { type CardWriter, cardWriter, joinFacts, piecesText, type RecordLookup } from './card-writer';
import { commandDetails, commandTypeLabel } from './command-words';
import { readSalePayloadSummary, type SaleLineSummary, type SalePayloadSummary } from './sale-summary';

/** A longer sale is cut after so many lines. */
export const syncDisplayItemLimit = 3;

/** What a queued command was, in the words of the one who entered it. */
export interface MutationDisplayCard {
  heading: string;
  occurredAt: number;
  totalLabel: string | null;
  customerLabel: string | null;
  authorLabel: string | null;
  itemLabels: string[];
  moreItemsLabel: string | null;
  paymentLabel: string | null;
}

export type DisplayedMutation = SyncMutation & {
  /** Without it nothing is known but what the command itself says. */
  recordOf?: RecordLookup;
  authorName?: string | null;
};

const nothingKnown: RecordLookup = () => null;

export function describeMutationForDisplay(
  mutation: DisplayedMutation,
  locale: UiLocale,
): MutationDisplayCard {
  const { command, basis, authorName, recordOf = nothingKnown } = mutation;
  const sale = readSalePayloadSummary(command);
  const { customerId, ...content } = sale
    ? saleContent(sale, locale)
    : otherContent(command, basis, cardWriter(locale, recordOf));
  const customer = recordOf('customers', customerId);
  const kind = commandTypeLabel(command, locale);
  return {
    heading: command.type === 'sale.finalize' && sale ? withSaleType(kind, sale.saleType, locale) : kind,
    occurredAt: mutationOccurredAt(mutation),
    customerLabel:
      customer && translateAppShellText(locale, 'appShell.sync.detail.customer', { name: customer.name }),
    authorLabel: authorName
      ? translateAppShellText(locale, 'appShell.sync.detail.author', { name: authorName })
      : null,
    ...content,
  };
}

type CardContent = Pick<
  MutationDisplayCard,
  'totalLabel' | 'itemLabels' | 'moreItemsLabel' | 'paymentLabel'
> & { customerId: string | null };

function otherContent(command: SyncCommand, basis: unknown, say: CardWriter): CardContent {
  const { customerId, total, lines } = commandDetails(command, say, basis);
  const itemLabels = lines.map(joinFacts).filter(Boolean);
  return { customerId, totalLabel: total, itemLabels, moreItemsLabel: null, paymentLabel: null };
}

function saleContent(sale: SalePayloadSummary, locale: UiLocale): CardContent {
  const { customerId, total, lines, lineCount } = sale;
  const countText = (key: AppShellTextKey, count: number) =>
    translateAppShellText(locale, key, { count: formatNumber(count, locale) });
  const hiddenCount = lines.length - syncDisplayItemLimit;
  const itemLabels = lines
    .slice(0, syncDisplayItemLimit)
    .map((line) => saleLineLabel(line, lines.length > 1, locale));
  return {
    customerId,
    totalLabel: total === null ? null : formatUzsAmount(total, locale),
    itemLabels: lines.length > 0 ? itemLabels : [countText('appShell.sync.context.items', lineCount)],
    moreItemsLabel: hiddenCount > 0 ? countText('appShell.sync.detail.moreItems', hiddenCount) : null,
    paymentLabel: paymentLabel(sale, locale),
  };
}

function withSaleType(kind: string, saleType: SalePayloadSummary['saleType'], locale: UiLocale): string {
  return saleType === null || saleType === 'return'
    ? kind
    : `${kind} · ${labelForSaleType(saleType, locale)}`;
}

function saleLineLabel(
  { itemLabel, colorNote, quantity, lineTotal }: SaleLineSummary,
  hasOtherLines: boolean,
  locale: UiLocale,
): string {
  const parts = [
    colorNote === null ? itemLabel : `${itemLabel} (${colorNote})`,
    piecesText(quantity, locale),
  ];
  if (hasOtherLines && lineTotal !== null) parts.push(formatUzsAmount(lineTotal, locale));
  return parts.join(' — ');
}

function paymentLabel(sale: SalePayloadSummary, locale: UiLocale): string | null {
  const paid = sale.paidTotal ?? 0;
  const debt = sale.debtRemaining ?? 0;
  const parts: string[] = [];
  if (paid > 0) {
    parts.push(
      paid === sale.total
        ? translateAppShellText(locale, 'appShell.sync.detail.paidInFull')
        : translateAppShellText(locale, 'appShell.sync.detail.paid', {
            amount: formatUzsAmount(paid, locale),
          }),
    );
    if (sale.paymentMethod) parts.push(labelForPaymentMethod(sale.paymentMethod, null, locale));
  }
  if (debt > 0) {
    parts.push(
      translateAppShellText(locale, 'appShell.sync.detail.debt', { amount: formatUzsAmount(debt, locale) }),
    );
  }
  const text = parts.join(' · ');
  return text === '' ? null : text.charAt(0).toLocaleUpperCase(intlLocaleTags[locale]) + text.slice(1);
}

export function mutationOccurredAt({ command, createdAt }: SyncMutation): number {
  return readSalePayloadSummary(command)?.soldAt ?? createdAt;
}

export function relativeTimeLabel(instant: number, locale: UiLocale, now = Date.now()): string {
  const time = formatTime(instant);
  return toDayKey(instant) === toDayKey(now) ? time : `${formatDate(instant, locale)} ${time}`;
}

/** One line that tells the operation from others: of a sale its first item, how many more, and the total. */
export function firstItemSummary(mutation: DisplayedMutation, locale: UiLocale): string {
  const sale = readSalePayloadSummary(mutation.command);
  const [first, ...others] = sale?.lines ?? [];
  if (!sale || !first) {
    const { heading, totalLabel, customerLabel, itemLabels } = describeMutationForDisplay(mutation, locale);
    return joinFacts([heading, totalLabel, customerLabel ?? itemLabels[0]]);
  }
  const goods = [first.itemLabel];
  if (first.quantity > 1) goods.push(`×${first.quantity}`);
  if (others.length > 0) goods.push(`+${others.length}`);
  return joinFacts([goods.join(' '), sale.total !== null && formatUzsAmount(sale.total, locale)]);
}

/** What goes out by itself once the operation is settled. */
export function waitingOperationTexts(
  { waiting, recordOf }: { waiting: readonly SyncMutation[]; recordOf: RecordLookup },
  locale: UiLocale,
): string[] {
  const texts = waiting.slice(0, syncDisplayItemLimit).map((mutation) => {
    const summary = firstItemSummary({ ...mutation, recordOf }, locale);
    const kind = readSalePayloadSummary(mutation.command) && commandTypeLabel(mutation.command, locale);
    return joinFacts([kind, summary]);
  });
  const hiddenCount = waiting.length - texts.length;
  if (hiddenCount === 0) return texts;
  const count = formatNumber(hiddenCount, locale);
  return [...texts, translateAppShellText(locale, 'appShell.sync.banner.more', { count })];
}
