// The form over a stored purchase. What history hangs on can't be changed in it, only its notes.

import type { CatalogProductOption } from '../../../catalog/product-picker/picker-options';
import type { DayKey } from '../../../domain/format/days';
import type { PurchaseMode } from '../../../domain/records/procurement';
import type { RefusedEdit } from '../../../ui/use-refused-edit';
import { mergePurchaseForm, type PurchaseForm, purchaseFieldsOf } from '../../commands/purchase-form';
import {
  linkDraftLine,
  type PurchaseLineForm,
  purchaseLineFormOf,
  purchaseLineInputOf,
} from '../../line-form/purchase-line-form';
import type { LineLock } from '../../rules/purchase-locks';
import type { PurchaseDetailLineRow, PurchaseDetailView } from '../model/purchase-detail';

export interface PurchaseEditDraft {
  supplierId: string;
  mode: PurchaseMode;
  orderedDayKey: DayKey | '';
  note: string;
  lines: readonly PurchaseEditDraftLine[];
}

export interface PurchaseEditDraftLine extends PurchaseLineForm {
  lock: LineLock | null;
  /** Its product or variant has become part of another. */
  isMerged: boolean;
  clearLinkedVariant: boolean;
  relinkMergedCatalog: boolean;
}

/** The purchase as it is now, with what a refused edit had typed into it. What history holds by now stays. */
export function withRefusedEdit(
  view: PurchaseDetailView,
  { typed, opened }: RefusedEdit<PurchaseForm>,
): PurchaseDetailView {
  if (!typed) return view;
  const stored = purchaseFieldsOf(view.bundle.purchase, view.bundle.lines);
  const { lines, note, ...head } = mergePurchaseForm({ typed, opened, stored });
  const purchase = { ...view.bundle.purchase, ...(!view.headerFieldsLocked && head), note };
  const lineRows = view.lineRows.flatMap((row) => {
    const line = lines.find(({ id }) => id === row.line.id);
    if (row.lock === null) return line ? [{ ...row, line: { ...row.line, ...line } }] : [];
    return [{ ...row, line: { ...row.line, note: line ? line.note : row.line.note } }];
  });
  return { ...view, bundle: { ...view.bundle, purchase }, lineRows };
}

export function purchaseEditDraft({ bundle, lineRows }: PurchaseDetailView): PurchaseEditDraft {
  const { supplierId, mode, orderedDayKey, note } = bundle.purchase;
  return { supplierId, mode, orderedDayKey, note: note ?? '', lines: lineRows.map(editDraftLine) };
}

function editDraftLine({
  line,
  lock,
  hasMergedProduct,
  hasMergedVariant,
}: PurchaseDetailLineRow): PurchaseEditDraftLine {
  return {
    ...purchaseLineFormOf(line),
    lock,
    isMerged: hasMergedProduct || hasMergedVariant,
    clearLinkedVariant: lock === null && hasMergedVariant,
    relinkMergedCatalog: false,
  };
}

export function relinkEditedLine(
  line: PurchaseEditDraftLine,
  option: CatalogProductOption,
): PurchaseEditDraftLine {
  return { ...linkDraftLine(line, option), clearLinkedVariant: true, relinkMergedCatalog: line.isMerged };
}

/** Fails with the first figure that can't be read. */
export function purchaseFormOfDraft(
  { note, lines, ...head }: PurchaseEditDraft,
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
