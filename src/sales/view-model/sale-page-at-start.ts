import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { StartData } from '../../session/start-data';
import { resolveCurrentStoreContext } from '../../store/store-context';
import { loadSaleDraftPageData, type SaleDraftPageData } from './sale-page-records';
import { storeUnstoredLineEdits } from './use-unstored-line-edits';

export interface SalePageAtStart {
  currentStore: LocalCurrentStoreContext | null;
  data: SaleDraftPageData;
}

let readAhead: SalePageAtStart | undefined;
let isDrawn = false;

/** For an app that opens on the sale screen: drawn with its draft at once, it need not be drawn twice. */
export async function readSalePageAhead(
  draftId: string | null,
  { session, syncState }: Pick<StartData, 'session' | 'syncState'>,
): Promise<void> {
  await storeUnstoredLineEdits();
  const storeAtWork = session && syncState ? resolveCurrentStoreContext(session, syncState.deviceId) : null;
  const data = await loadSaleDraftPageData(draftId, storeAtWork);
  if (!isDrawn) readAhead = { currentStore: await storeAtWork, data };
}

/** Only the first drawing gets it: by the next one it would be old. */
export function takeSalePageReadAhead(): SalePageAtStart | undefined {
  const taken = readAhead;
  readAhead = undefined;
  isDrawn = true;
  return taken;
}
