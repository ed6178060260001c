import { loadReportDays } from '../../../accounting/report/kept-report-days';
import { loadOpenSales, openSales } from '../../../accounting/report/open-sales';
import { loadEverSoldGoods, soldGoods } from '../../../accounting/report/sold-goods';
import { untilHandsRest } from '../../../platform/idle';
import { isRemoteSyncEnabled } from '../../../platform/run-mode';
import { resolveSessionRole } from '../../../session/roles';
import { letGoIfLarge } from '../../../store/kept-states';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadAuthSession } from '../../../sync/queue/sync-state';
import { untilNobodyReads } from '../../../ui/use-live-query';

const untilQuiet = () => untilHandsRest().then(untilNobodyReads);

/**
 * Brings the counts behind a report of all years up to date while nobody waits for them. Whoever opens it once a week
 * would else find that the journal has forgotten what has changed since, and wait until all is counted anew. It keeps the
 * database busy for a moment.
 */
export async function prepareReports(): Promise<void> {
  if (resolveSessionRole(await loadAuthSession(), isRemoteSyncEnabled()) !== 'owner') return;
  await untilQuiet();
  await loadReportDays(await loadOverlayPendingChanges());
  for (const { load, name } of [
    { load: loadOpenSales, name: openSales.name },
    { load: loadEverSoldGoods, name: soldGoods.name },
  ]) {
    await untilQuiet();
    const { length } = await load(await loadOverlayPendingChanges());
    await letGoIfLarge(name, length);
  }
}
