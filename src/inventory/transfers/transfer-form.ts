// The list that is being put together, and what a tap changes in it. All of its goods go to one place.
import { mergeTypedRows } from '../../domain/form-changes';
import { compareTexts } from '../../domain/format/collation';
import { addSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import type { TransferDraft, TransferDraftLine } from '../../domain/records/transfer-drafts';
import { buildTransferDraftLine, defaultTransferDraftTitle } from '../transfer-lists/draft-records';
import type { TransferDraftSave } from '../transfer-lists/save-transfer-draft';

export interface TransferDraftForm {
  id: string;
  title: string;
  note: string;
  toLocationId: string;
  lines: readonly TransferDraftLine[];
}

export function blankTransferDraftForm(start: Pick<TransferDraftForm, 'title' | 'toLocationId'>) {
  return { id: generateUuid(), note: '', lines: [], ...start } satisfies TransferDraftForm;
}

export function transferDraftFormFromRecord(
  { id, title, note, lines }: TransferDraft,
  defaultToLocationId: string,
): TransferDraftForm {
  return { id, title, note: note ?? '', toLocationId: lines[0]?.toLocationId ?? defaultToLocationId, lines };
}

/** What was typed goes beside what the list was then, so that another phone's lines stay. */
export function transferDraftSaveInput(
  { id, title, note, lines }: TransferDraftForm,
  saved: TransferDraftForm | null,
): TransferDraftSave {
  return {
    id,
    title,
    note,
    lines,
    ...(saved && { opened: { title: saved.title, note: saved.note, lines: saved.lines } }),
  };
}

const storedTitle = (title: string) => title.trim() || defaultTransferDraftTitle;

/**
 * Blanks at the end of a text are no change: he may be typing the next word. Nor is the order of the lines: each phone
 * has its own goods on top.
 */
export function isSameTransferDraft(left: TransferDraftForm, right: TransferDraftForm): boolean {
  return contentOf(left) === contentOf(right);
}

function contentOf({ title, note, lines }: TransferDraftForm): string {
  const inOrder = lines.toSorted((left, right) => compareTexts(left.id, right.id));
  return JSON.stringify([storedTitle(title), normalizeOptionalText(note), inOrder]);
}

export interface FormVersions {
  typed: TransferDraftForm;
  opened: TransferDraftForm;
  stored: TransferDraftForm;
}

/** The stored list with what was typed here since it was opened. */
export function followStoredDraft({ typed, opened, stored }: FormVersions): TransferDraftForm {
  const follow = (
    textOf: (form: TransferDraftForm) => string,
    normalize: (text: string) => string | null,
  ) => {
    const isTyped = normalize(textOf(typed)) !== normalize(textOf(opened));
    const isStored = normalize(textOf(typed)) === normalize(textOf(stored));
    return textOf(isTyped || isStored ? typed : stored);
  };
  return {
    id: typed.id,
    title: follow(({ title }) => title, storedTitle),
    note: follow(({ note }) => note, normalizeOptionalText),
    toLocationId: follow(({ toLocationId }) => toLocationId, String),
    lines: mergeTypedRows({ typed: typed.lines, opened: opened.lines, stored: stored.lines }, ({ id }) => id),
  };
}

type LineRoute = Pick<TransferDraftLine, 'variantId' | 'fromLocationId'>;

/** More of what is on the list already makes no second line; whoever has picked it must look again. */
export function addToTransferDraft(
  form: TransferDraftForm,
  route: LineRoute,
  quantity: number,
): TransferDraftForm {
  const known = form.lines.find(isOnRoute(form, route));
  if (!known) {
    const line = buildTransferDraftLine({ ...route, toLocationId: form.toLocationId, quantity });
    return { ...form, lines: [line, ...form.lines] };
  }
  const sum = addSafeIntegers(known.quantity, quantity, 'Transfer draft line quantity');
  return { ...form, lines: form.lines.map((line) => (line === known ? planAnew(line, sum) : line)) };
}

/** 0 takes the goods off the list. */
export function setTransferDraftQuantity(
  form: TransferDraftForm,
  route: LineRoute,
  total: number,
): TransferDraftForm {
  const isMeant = isOnRoute(form, route);
  const first = form.lines.find(isMeant);
  return {
    ...form,
    lines: form.lines.flatMap((line) => {
      if (!isMeant(line)) return [line];
      return line === first && total > 0 ? [planAnew(line, total)] : [];
    }),
  };
}

function isOnRoute({ toLocationId }: TransferDraftForm, { variantId, fromLocationId }: LineRoute) {
  return (line: TransferDraftLine) =>
    line.variantId === variantId &&
    line.fromLocationId === fromLocationId &&
    line.toLocationId === toLocationId;
}

function planAnew(line: TransferDraftLine, quantity: number): TransferDraftLine {
  return { ...line, quantity, pickedQuantity: 0, status: 'planned' };
}

export function removeTransferDraftLine(form: TransferDraftForm, lineId: string): TransferDraftForm {
  return { ...form, lines: form.lines.filter(({ id }) => id !== lineId) };
}

export function setTransferDraftDestination(
  form: TransferDraftForm,
  toLocationId: string,
): TransferDraftForm {
  return { ...form, toLocationId, lines: form.lines.map((line) => ({ ...line, toLocationId })) };
}

/** Whoever carries a list over here has all of it in his hands. */
export function pickWholeTransferDraft(form: TransferDraftForm): TransferDraftForm {
  return {
    ...form,
    lines: form.lines.map((line) => ({ ...line, pickedQuantity: line.quantity, status: 'picked' })),
  };
}
