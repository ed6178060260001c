import { addToSum } from '../../domain/collections';
import { formatNumber } from '../../domain/format/numbers';
import type { TransferDraftLine } from '../../domain/records/transfer-drafts';
import type { UiLocale } from '../../domain/text/translate';
import type { TransferLineLabel, TransferRow } from '../transfer-rows';
import { translateTransferText } from './transfer-texts';

const transferShortageListLimit = 3;

interface KnownStock {
  /** Of goods that are there; what has all gone is only named. */
  rows: readonly TransferRow[];
  lineLabels: readonly TransferLineLabel[];
  locationLabels: ReadonlyMap<string, string>;
  locale: UiLocale;
}

/** Null when each source holds what is to be taken from it, as far as this phone knows. */
export function transferStockShortageMessage(
  lines: readonly TransferDraftLine[],
  { rows, lineLabels, locationLabels, locale }: KnownStock,
): string | null {
  const text = (
    ...[key, parameters]: [Parameters<typeof translateTransferText>[1], Record<string, string>?]
  ) => translateTransferText(locale, key, parameters);
  const rowsByVariant = new Map(rows.map((row) => [row.variantId, row]));
  const names = new Map(lineLabels.map(({ variantId, productLabel }) => [variantId, productLabel]));
  const wantedByVariant = new Map<string, Map<string, number>>();
  for (const { variantId, fromLocationId, quantity } of lines) {
    const wanted = wantedByVariant.get(variantId) ?? new Map<string, number>();
    wantedByVariant.set(variantId, wanted);
    addToSum(wanted, fromLocationId, quantity, 'Transfer quantity');
  }
  const items = [...wantedByVariant].flatMap(([variantId, wantedByLocation]) => {
    const row = rowsByVariant.get(variantId);
    return [...wantedByLocation].flatMap(([locationId, wanted]) => {
      const nothing = locationLabels.has(locationId) ? 0 : undefined;
      const available = row ? row.onHandByLocationId[locationId] : nothing;
      if (available === undefined || available >= wanted) return [];
      return [
        text('mobileProducts.transferDraft.error.stockShortItem', {
          product: names.get(variantId) ?? text('mobileProducts.transferDraft.fallback.product'),
          wanted: formatNumber(wanted, locale),
          location: locationLabels.get(locationId) ?? text('mobileProducts.transferDraft.fallback.source'),
          available: formatNumber(Math.max(available, 0), locale),
        }),
      ];
    });
  });
  if (items.length === 0) return null;
  const more = items.length - transferShortageListLimit;
  const shown = items.slice(0, transferShortageListLimit);
  if (more > 0) {
    shown.push(
      text('mobileProducts.transferDraft.error.stockShortMore', { count: formatNumber(more, locale) }),
    );
  }
  return text('mobileProducts.transferDraft.error.stockShort', { items: shown.join('; ') });
}
