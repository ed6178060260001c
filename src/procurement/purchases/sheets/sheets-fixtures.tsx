import { vi } from 'vitest';
import { type RenderedView, renderInTest } from '../../../ui/render-in-test';
import { useLiveQuery } from '../../../ui/use-live-query';
import { loadProcurementOverview } from '../overview/load-procurement-overview';
import type { ProcurementOverview } from '../overview/procurement-overview';
import { PurchaseSheets } from './PurchaseSheets';
import { type PurchaseSheetsState, usePurchaseSheets } from './use-purchase-sheets';

interface SheetsInTest {
  sheets: PurchaseSheetsState;
  overview: ProcurementOverview;
}

/** The purchases screen without its lists: only the sheets, over the books as they are. */
function SheetsAlone({ onRender }: { onRender: (shown: SheetsInTest) => void }) {
  const overview = useLiveQuery(() => loadProcurementOverview('ru'), []);
  const sheets = usePurchaseSheets();
  if (!overview) return null;
  onRender({ sheets, overview });
  return <PurchaseSheets sheets={sheets} overview={overview} />;
}

export async function renderPurchaseSheets(): Promise<RenderedView & { shown: () => SheetsInTest }> {
  const seen: SheetsInTest[] = [];
  const view = renderInTest(<SheetsAlone onRender={(shown) => seen.push(shown)} />);
  const shown = () => seen.at(-1) as SheetsInTest;
  await vi.waitUntil(shown, { timeout: 10_000 });
  return { ...view, shown };
}
