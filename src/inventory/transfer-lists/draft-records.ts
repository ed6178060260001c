// A transfer list as it is stored: open while goods are put together, closed once they have been carried over.
import { type FormInput, mergeTypedRows, mergeTypedValues } from '../../domain/form-changes';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import type { SessionUser } from '../../domain/records/session';
import {
  type TransferDraft,
  type TransferDraftLine,
  transferDraftSchema,
} from '../../domain/records/transfer-drafts';

export const defaultTransferDraftTitle = 'Список переноса';

type OptionalLineFields = 'id' | 'pickedQuantity' | 'status' | 'note';
export type TransferDraftLineInput = Omit<TransferDraftLine, OptionalLineFields> &
  Partial<Pick<TransferDraftLine, OptionalLineFields>>;

/** What can be typed into a list. */
export interface TransferDraftContent {
  title: string;
  note: string | null;
  lines: readonly TransferDraftLineInput[];
}

export type TransferDraftInput = { id?: string } & FormInput<
  Pick<TransferDraftContent, 'lines'> & Partial<TransferDraftContent>
>;

export function buildTransferDraftLine({
  id = generateUuid(),
  variantId,
  fromLocationId,
  toLocationId,
  quantity,
  pickedQuantity = 0,
  status = 'planned',
  note = null,
}: TransferDraftLineInput): TransferDraftLine {
  if (!Number.isSafeInteger(quantity)) {
    throw new RangeError('Плановое количество должно быть безопасным целым числом.');
  }
  if (!Number.isSafeInteger(pickedQuantity)) {
    throw new RangeError('Собранное количество должно быть безопасным целым числом.');
  }
  return {
    id,
    variantId,
    fromLocationId,
    toLocationId,
    quantity,
    pickedQuantity,
    status,
    note: normalizeOptionalText(note),
  };
}

/** The open list with what was typed put over what is stored by now; without `opened` its lines are replaced. */
export function buildTransferDraftRecord({
  stored,
  input,
  storeId,
  now,
}: {
  stored: TransferDraft | null;
  input: TransferDraftInput;
  storeId: string | null;
  now: number;
}): TransferDraft {
  const { opened } = input;
  const known = { title: stored?.title ?? defaultTransferDraftTitle, note: stored?.note ?? null };
  const texts = mergeTypedValues({
    typed: { title: input.title ?? known.title, note: input.note === undefined ? known.note : input.note },
    opened: opened && { title: opened.title ?? known.title, note: opened.note ?? null },
    stored: stored ? known : undefined,
  });
  const lines = mergeTypedRows(
    {
      typed: input.lines.map(buildTransferDraftLine),
      opened: opened?.lines.map(buildTransferDraftLine),
      // A list that was deleted elsewhere comes back with what is new in it.
      stored: stored?.lines ?? [],
    },
    ({ id }) => id,
  );
  return transferDraftSchema.parse({
    id: stored?.id ?? input.id ?? generateUuid(),
    storeId: stored?.storeId ?? storeId,
    status: 'draft',
    title: texts.title.trim() || defaultTransferDraftTitle,
    note: normalizeOptionalText(texts.note),
    lines: lines.map(pickAgainWhereFewer),
    createdAt: stored?.createdAt ?? now,
    // It is the list's version, so no two saves share it.
    updatedAt: Math.max(now, (stored?.updatedAt ?? 0) + 1),
  });
}

interface DraftLines {
  lines: readonly TransferDraftLine[];
}

/** The pieces that this phone has put on the list and that the stored one lacks. */
export function linesMissingIn(stored: DraftLines | null, { lines }: DraftLines): TransferDraftLine[] {
  const storedById = new Map(stored?.lines.map((line) => [line.id, line]));
  return lines.flatMap((line) => {
    const known = storedById.get(line.id);
    const isThere = known?.fromLocationId === line.fromLocationId && known.toLocationId === line.toLocationId;
    const quantity = line.quantity - (isThere ? known.quantity : 0);
    return quantity > 0 ? [{ ...line, quantity, pickedQuantity: 0, status: 'planned' as const }] : [];
  });
}

/** One phone may have picked more than another one plans by now. */
function pickAgainWhereFewer(line: TransferDraftLine): TransferDraftLine {
  return line.pickedQuantity > line.quantity ? { ...line, pickedQuantity: 0, status: 'planned' } : line;
}

export function buildCompletedTransferDraft(
  draft: TransferDraft,
  {
    now,
    transferGroupId,
    completer,
  }: { now: number; transferGroupId: string; completer: SessionUser | null },
): TransferDraft {
  return transferDraftSchema.parse({
    ...draft,
    ...(completer && transferDraftCompleterFields(completer)),
    status: 'completed',
    updatedAt: Math.max(now, draft.updatedAt + 1),
    completedAt: now,
    completedTransferGroupId: transferGroupId,
    deletedAt: null,
  });
}

function transferDraftCompleterFields({ id, membershipId, username, role }: SessionUser) {
  return {
    completedByUserId: id,
    completedByMembershipId: membershipId ?? null,
    completedByUsername: username,
    completedByRole: role,
  };
}
