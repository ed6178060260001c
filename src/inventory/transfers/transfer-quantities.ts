// Whole pieces as they are typed, summed and shown. Null stands for a number that is too large to count with.
import { multiplySafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { formatCount } from '../../domain/format/numbers';
import type { TransferDraft, TransferDraftLine } from '../../domain/records/transfer-drafts';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { transferLineExecutableQuantity } from '../transfer-line-rules';

export const packUnitForms = { ru: ['пач.', 'пач.', 'пач.'], 'uz-Latn': 'pachka' } as const;

function tryTransferQuantity(compute: () => number): number | null {
  try {
    const quantity = compute();
    return Number.isSafeInteger(quantity) && quantity >= 0 ? quantity : null;
  } catch {
    return null;
  }
}

export function parseTransferQuantityInput(text: string): number | null {
  return /^\d*$/.test(text) ? tryTransferQuantity(() => Number(text)) : null;
}

export function sumTransferQuantities(quantities: readonly number[]): number | null {
  return tryTransferQuantity(() => sumSafeIntegers(quantities));
}

export const digitsOnly = (text: string) => text.replace(/\D/g, '');

/** A pack of one piece is none. */
export function effectivePackSize(piecesPerPack: number | null): number | null {
  return piecesPerPack !== null && Number.isSafeInteger(piecesPerPack) && piecesPerPack > 1
    ? piecesPerPack
    : null;
}

export function packAndLooseQuantity(
  { packs, pieces }: { packs: string; pieces: string },
  packSize: number | null,
): number | null {
  const [packCount, loose] = [packs, pieces].map(parseTransferQuantityInput);
  if (packCount == null || loose == null) return null;
  return tryTransferQuantity(() =>
    sumSafeIntegers([packSize === null ? 0 : multiplySafeIntegers(packCount, packSize), loose]),
  );
}

export const formatPieces = (quantity: number, locale: UiLocale) =>
  formatCount(quantity, locale, pieceUnitForms);

/** «2 пач. + 3 шт.» */
export function formatPacksAndPieces(
  quantity: number,
  piecesPerPack: number | null,
  locale: UiLocale,
): string {
  const packSize = effectivePackSize(piecesPerPack);
  const packs = packSize === null ? 0 : Math.floor(quantity / packSize);
  const loose = packSize === null ? quantity : quantity % packSize;
  if (packs === 0) return formatPieces(loose, locale);
  const packText = formatCount(packs, locale, packUnitForms);
  return loose === 0 ? packText : `${packText} + ${formatPieces(loose, locale)}`;
}

/** What a line has moved, or would move now. */
export function transferLineShownQuantity(
  line: TransferDraftLine,
  listStatus: TransferDraft['status'],
): number {
  if (listStatus === 'draft') return transferLineExecutableQuantity(line);
  const { status, pickedQuantity, quantity } = line;
  if (status === 'missing') return 0;
  return status === 'short' || pickedQuantity > 0 || listStatus === 'cancelled' ? pickedQuantity : quantity;
}

export function transferDraftPlannedTotal({
  lines,
}: {
  lines: readonly Pick<TransferDraftLine, 'quantity'>[];
}): number | null {
  return sumTransferQuantities(lines.map(({ quantity }) => quantity));
}

export function transferDraftMovedTotal({ lines, status }: TransferDraft): number | null {
  return sumTransferQuantities(lines.map((line) => transferLineShownQuantity(line, status)));
}
