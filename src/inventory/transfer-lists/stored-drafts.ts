import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadLocalTransferDrafts, loadRecordsWhere } from '../../store/table-readers';
import { linesMissingIn } from './draft-records';
import { loadRefusedSaves, type RefusedSaves, withoutRefusedSaves } from './refused-saves';

export interface TransferLists {
  drafts: readonly TransferDraft[];
  /** Lists as this phone left them, with only those lines that the server did not take. */
  refusedDrafts: TransferDraft[];
}

export async function loadTransferLists(): Promise<TransferLists> {
  const pendingChanges = await loadOverlayPendingChanges();
  const refused = await loadRefusedSaves();
  const drafts = await loadLocalTransferDrafts(withoutRefusedSaves(pendingChanges, refused));
  const draftsById = new Map(drafts.map((draft) => [draft.id, draft]));
  const refusedDrafts = [...refused.values()]
    .map(({ draft }) => ({ ...draft, lines: linesMissingIn(draftsById.get(draft.id) ?? null, draft) }))
    .filter(({ lines }) => lines.length > 0);
  return { drafts, refusedDrafts };
}

/** Null for a list that is not there, or no longer. */
export async function loadTransferDraft(
  draftId: string,
  preloaded?: { pendingChanges: readonly LocalPendingChange[]; refused: ReadonlyMap<string, RefusedSaves> },
): Promise<TransferDraft | null> {
  const pendingChanges = preloaded?.pendingChanges ?? (await loadOverlayPendingChanges());
  const refused = preloaded?.refused ?? (await loadRefusedSaves());
  const known = withoutRefusedSaves(pendingChanges, refused);
  const [draft] = await loadRecordsWhere('transferDrafts', 'id', [draftId], known);
  return draft ?? null;
}
