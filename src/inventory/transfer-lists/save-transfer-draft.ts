import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { generateUuid } from '../../domain/records/ids';
import type { Store } from '../../domain/records/stores';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { beginWrite, type Writer } from '../../session/begin-write';
import { loadLocalStores } from '../../store/table-readers';
import { refuseWithoutStore } from '../../sync/queue/missing-store';
import type { CommandRequest } from '../../sync/queue/sync-command';
import { writeChange } from '../../sync/queue/write-change';
import { needsCurrentStoreConfirmation } from '../operation-store';
import { buildTransferDraftRecord, linesMissingIn, type TransferDraftInput } from './draft-records';
import { giveUpRefusedSaves, loadRefusedSaves, type RefusedSaves } from './refused-saves';
import { loadTransferDraft } from './stored-drafts';

/** A save may take the place of saves that the server has refused. */
export type TransferDraftSave = TransferDraftInput & { insteadOfListId?: string };

export async function saveTransferDraft(input: TransferDraftSave): Promise<TransferDraft> {
  const writer = await beginWrite('canTransferInventory');
  return writeChange(writer.session, async (pendingChanges) => {
    const { stored, refused } = await loadForSave(input.id, pendingChanges);
    if (stored && stored.status !== 'draft') {
      throw new Error('Закрытый список переноса нельзя редактировать.');
    }
    const stores = await loadLocalStores(pendingChanges);
    const { draft, ...save } = prepareSave(input, {
      stored,
      refused,
      storeId: await requireTransferStore(writer, stores),
    });
    return { commands: save.commands, inTransaction: { tables: [], run: save.run }, result: draft };
  });
}

export interface StoredForSave {
  stored: TransferDraft | null;
  refused: ReadonlyMap<string, RefusedSaves>;
}

export async function loadForSave(
  draftId: string | undefined,
  pendingChanges: readonly LocalPendingChange[],
): Promise<StoredForSave> {
  const refused = await loadRefusedSaves();
  return { refused, stored: draftId ? await loadTransferDraft(draftId, { pendingChanges, refused }) : null };
}

/** Join it with other steps of the same change; `run` belongs into its transaction. */
export function prepareSave(
  input: TransferDraftSave,
  { stored, refused, storeId }: StoredForSave & { storeId: string | null },
): { draft: TransferDraft; commands: CommandRequest[]; givenUp: SyncMutation[]; run: () => Promise<void> } {
  const now = Date.now();
  const draft = buildTransferDraftRecord({ stored, input, storeId, now });
  // This save would wait behind the refused ones for good: what they held becomes a list of its own first.
  const refusedSaves = refused.get(draft.id);
  const replacedSaves = refused.get(input.insteadOfListId ?? '');
  const left = refusedSaves && { ...refusedSaves.draft, lines: linesMissingIn(stored, refusedSaves.draft) };
  const rescued = left?.lines.length
    ? buildTransferDraftRecord({ stored: null, input: { ...left, id: generateUuid() }, storeId, now })
    : null;
  return {
    draft,
    commands: [
      ...(rescued ? [saveCommand(rescued, null)] : []),
      saveCommand(draft, stored?.updatedAt ?? null),
    ],
    givenUp: [refusedSaves, replacedSaves].flatMap((saves) => saves?.mutations ?? []),
    async run() {
      await giveUpRefusedSaves(refusedSaves);
      await giveUpRefusedSaves(replacedSaves);
    },
  };
}

function saveCommand(draft: TransferDraft, baseUpdatedAt: number | null): CommandRequest {
  return { type: 'transferDraft.upsert', payload: { draft }, baseUpdatedAt };
}

/** The store that a new list belongs to; null where there are no stores, as in the demo. */
export async function requireTransferStore(
  { storeContext, role }: Pick<Writer, 'storeContext' | 'role'>,
  stores: readonly Store[],
): Promise<string | null> {
  if (!storeContext) return null;
  if (!storeContext.storeId || needsCurrentStoreConfirmation(storeContext, stores)) {
    return refuseWithoutStore(
      role,
      new Error('Выберите активный магазин перед работой со списком переноса.'),
    );
  }
  return storeContext.storeId;
}
