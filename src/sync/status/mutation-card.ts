import type { SyncMutation } from '../../domain/commands/sync-records';
import { formatDate, formatTime } from '../../domain/format/dates';
import { toDayKey } from '../../domain/format/days';
import { formatUzsAmount } from '../../domain/format/money';
import { formatNumber, intlLocaleTags } from '../../domain/format/numbers';
import { labelForPaymentMethod, labelForSaleType } from '../../domain/text/labels';
import type { UiLocale } from '../../domain/text/translate';
import { translateAppShellText } from './app-shell-texts';
import {
  commandLineTexts,
  commandQuantityContext,
  commandTypeLabel,
  piecesText,
  readCommandSubject,
} from './command-words';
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

type DisplayedMutation = SyncMutation & { customerName?: string | null; authorName?: string | null };

export function describeMutationForDisplay(
  mutation: DisplayedMutation,
  locale: UiLocale,
): MutationDisplayCard {
  const { command, customerName, authorName } = mutation;
  const kind = commandTypeLabel(command, locale);
  const occurredAt = mutationOccurredAt(mutation);
  const authorLabel = authorName
    ? translateAppShellText(locale, 'appShell.sync.detail.author', { name: authorName })
    : null;
  const name = customerName?.trim();
  const customerLabel = name
    ? translateAppShellText(locale, 'appShell.sync.detail.customer', { name })
    : null;
  const sale = readSalePayloadSummary(command);
  if (!sale || sale.lines.length === 0) {
    const subject = readCommandSubject(command);
    const labels = [subject.name, commandQuantityContext(command, locale)];
    return {
      heading: kind,
      occurredAt,
      totalLabel: subject.amountUzs === null ? null : formatUzsAmount(subject.amountUzs, locale),
      customerLabel,
      authorLabel,
      itemLabels: [...labels.filter((label) => label !== null), ...commandLineTexts(command, locale)],
      moreItemsLabel: null,
      paymentLabel: null,
    };
  }
  const hiddenCount = sale.lines.length - syncDisplayItemLimit;
  return {
    heading: withSaleType(kind, command.type === 'sale.finalize' ? sale.saleType : null, locale),
    occurredAt,
    totalLabel: sale.total === null ? null : formatUzsAmount(sale.total, locale),
    customerLabel,
    authorLabel,
    itemLabels: sale.lines
      .slice(0, syncDisplayItemLimit)
      .map((line) => saleLineLabel(line, sale.lines.length > 1, locale)),
    moreItemsLabel:
      hiddenCount > 0
        ? translateAppShellText(locale, 'appShell.sync.detail.moreItems', {
            count: formatNumber(hiddenCount, locale),
          })
        : null,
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

/** One line that tells the operation from others: its first item, how many more, and the total. */
export function firstItemSummary({ command }: SyncMutation, locale: UiLocale): string {
  const sale = readSalePayloadSummary(command);
  const [first, ...others] = sale?.lines ?? [];
  if (!sale || !first) return commandQuantityContext(command, locale) ?? commandTypeLabel(command, locale);
  const goods = [first.itemLabel];
  if (first.quantity > 1) goods.push(`×${first.quantity}`);
  if (others.length > 0) goods.push(`+${others.length}`);
  const text = goods.join(' ');
  return sale.total === null ? text : `${text} · ${formatUzsAmount(sale.total, locale)}`;
}
