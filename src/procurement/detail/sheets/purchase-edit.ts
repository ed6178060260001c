// The form over a stored purchase. What history hangs on can't be changed in it, only its notes.

import type { CatalogProductOption } from '../../../catalog/product-picker/picker-options';
import type { DayKey } from '../../../domain/format/days';
import type { PurchaseMode } from '../../../domain/records/procurement';
import { readTextField } from '../../../domain/unchecked-fields';
import { projectCommandChanges } from '../../../store/implied-changes';
import { awaitsEdit } from '../../../sync/queue/mutations';
import type { RefusedEdit } from '../../../ui/use-refused-edit';
import { mergePurchaseForm, type PurchaseForm, purchaseFieldsOf } from '../../commands/purchase-form';
import {
  linkDraftLine,
  type PurchaseLineForm,
  purchaseLineFormOf,
  purchaseLineInputOf,
} from '../../line-form/purchase-line-form';
import type { PurchaseLineInput } from '../../rules/purchase-lines';
import type { LineLock } from '../../rules/purchase-locks';
import type { PurchaseDetailLineRow, PurchaseDetailView } from '../model/purchase-detail';

export interface PurchaseEditDraft {
  supplierId: string;
  mode: PurchaseMode;
  orderedDayKey: DayKey | '';
  note: string;
  isHeadLocked: boolean;
  lines: readonly PurchaseEditDraftLine[];
  /** As a refused edit had the head, where history holds it by now. */
  refusedHead: Omit<PurchaseForm, 'note' | 'lines'> | null;
}

export interface PurchaseEditDraftLine extends PurchaseLineForm {
  lock: LineLock | null;
  /** As a refused edit had it, also where history holds the line by now. Null where that had taken it out. */
  typed: PurchaseLineForm | null;
  /** Taken out elsewhere since the refused edit was typed: saved, it is back. */
  isGone: boolean;
  /** Its product or variant has become part of another. */
  isMerged: boolean;
  clearLinkedVariant: boolean;
  relinkMergedCatalog: boolean;
}

/** The purchase as it is now, with what a refused edit had typed into it. What history holds by now stays. */
export function purchaseEditDraft(
  view: PurchaseDetailView,
  { typed, opened }: RefusedEdit<PurchaseForm>,
): PurchaseEditDraft {
  const stored = purchaseFieldsOf(view.bundle.purchase, view.bundle.lines);
  const { lines, note, ...head } = typed ? mergePurchaseForm({ typed, opened, stored }) : stored;
  const isLocked = view.headerFieldsLocked;
  const bookedLineIds = lineIdsBookedSince(view);
  const { supplierId, mode, orderedDayKey } = isLocked ? stored : head;
  const storedLines = view.lineRows.flatMap((row) => {
    const line = lines.find(({ id }) => id === row.line.id);
    return line || row.lock ? [editDraftLine(row, line, bookedLineIds.has(row.line.id))] : [];
  });
  const goneLines = lines.filter(({ id }) => !stored.lines.some((line) => line.id === id));
  return {
    ...{ supplierId, mode, orderedDayKey, note: note ?? '' },
    isHeadLocked: isLocked || bookedLineIds.size > 0,
    refusedHead: isLocked ? head : null,
    lines: [...storedLines, ...goneLines.map(goneDraftLine)],
  };
}

/** What he has booked over a refused edit waits for it, and may have been sold: the edit stays as it was then. */
function lineIdsBookedSince({ blockingMutations }: PurchaseDetailView): ReadonlySet<string> {
  const changes = blockingMutations
    .filter(awaitsEdit)
    .flatMap(({ command }) => projectCommandChanges(command));
  return new Set(changes.flatMap(({ payload }) => readTextField(payload, 'purchaseLineId') ?? []));
}

function editDraftLine(
  { line, lock, hasMergedProduct, hasMergedVariant }: PurchaseDetailLineRow,
  typedLine: PurchaseLineInput | undefined,
  isBookedSince: boolean,
): PurchaseEditDraftLine {
  const typed = typedLine ? purchaseLineFormOf(typedLine) : null;
  const stored = purchaseLineFormOf(line);
  return {
    ...(lock ? { ...stored, note: (typed ?? stored).note } : (typed ?? stored)),
    lock: lock ?? (isBookedSince ? 'history' : null),
    typed,
    isGone: false,
    isMerged: hasMergedProduct || hasMergedVariant,
    clearLinkedVariant: lock === null && hasMergedVariant,
    relinkMergedCatalog: false,
  };
}

function goneDraftLine(line: PurchaseLineInput): PurchaseEditDraftLine {
  const typed = purchaseLineFormOf(line);
  const unlocked = { lock: null, isMerged: false, clearLinkedVariant: false, relinkMergedCatalog: false };
  return { ...typed, ...unlocked, typed, isGone: true };
}

export function relinkEditedLine(
  line: PurchaseEditDraftLine,
  option: CatalogProductOption,
): PurchaseEditDraftLine {
  return { ...linkDraftLine(line, option), clearLinkedVariant: true, relinkMergedCatalog: line.isMerged };
}

/** Fails with the first figure that can't be read. */
export function purchaseFormOfDraft(
  { note, lines, refusedHead: _refused, isHeadLocked: _locked, ...head }: PurchaseEditDraft,
  { lineRows }: PurchaseDetailView,
): PurchaseForm {
  const storedIds = new Set(lineRows.map(({ line }) => line.id));
  return {
    ...head,
    note: note || null,
    lines: lines.map((line) => ({
      ...purchaseLineInputOf(line),
      // Said of a line that is gone by now, it would count as typed and bring the line back.
      ...(line.clearLinkedVariant && storedIds.has(line.id) && { clearLinkedVariant: true }),
      ...(line.relinkMergedCatalog && { relinkMergedCatalog: true }),
    })),
  };
}
