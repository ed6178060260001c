import { beginWrite } from '../../session/begin-write';
import { writeChange } from '../../sync/queue/write-change';
import { loadForSave } from './save-transfer-draft';

/** Leaves the stock as it is. */
export async function deleteTransferDraft(draftId: string): Promise<void> {
  const { session } = await beginWrite('canTransferInventory');
  return writeChange(session, async (pendingChanges) => {
    const { stored } = await loadForSave(draftId, pendingChanges);
    if (!stored) return { commands: [], result: undefined };
    if (stored.status !== 'draft') throw new Error('Закрытый список переноса нельзя удалить.');
    const payload = { draftId, deletedAt: Date.now() };
    return {
      commands: [{ type: 'transferDraft.delete', payload, baseUpdatedAt: stored.updatedAt }],
      result: undefined,
    };
  });
}
