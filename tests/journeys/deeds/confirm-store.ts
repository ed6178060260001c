import { computeCurrentStoreContext, saveSelectedStoreContext } from '../../../src/store/store-context';
import { requireAuthSession } from '../../../src/sync/queue/sync-command';

/** An owner of several stores has to say in which one he is. */
export async function confirmStore(): Promise<string> {
  const context = await computeCurrentStoreContext();
  if (!context?.storeId) throw new Error('There is no store.');
  await saveSelectedStoreContext(await requireAuthSession(), context.deviceId, context.storeId);
  return context.storeId;
}
