import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { generateUuid } from '../../domain/records/ids';
import { collectionSizeLimits } from '../../domain/records/limits';
import type { StockMovement } from '../../domain/records/stock';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { TranslatedError } from '../../domain/text/validation-texts';
import { beginWrite } from '../../session/begin-write';
import { posDatabase } from '../../store/database';
import { loadVariantStock } from '../../store/figures/variant-stock';
import { readAllRows } from '../../store/rows';
import { loadLocalStockLocations, loadLocalStores } from '../../store/table-readers';
import { type ExtraPendingChange, loadUnresolvedMutations } from '../../sync/queue/mutation-store';
import { isCart } from '../../sync/queue/situation';
import { writeChange } from '../../sync/queue/write-change';
import type { RoutedGoods } from '../stock/transfer-lines';
import { buildRoutedTransferMovements, carryGoods, type TransferBooking } from '../stock/transfer-movements';
import { assertTransferLocationsActive } from '../stock/transfer-stock';
import { loadStockSyncTrustByVariant, stockSyncTrustOfMutation } from '../stock-trust';
import { assertTransferDraftExecutable } from '../transfer-line-rules';
import { buildCompletedTransferDraft } from './draft-records';
import { executableTransferLines } from './executable-lines';
import {
  loadForSave,
  prepareSave,
  requireTransferStore,
  type TransferDraftSave,
} from './save-transfer-draft';
import { loadTransferDraft } from './stored-drafts';

const refusalTexts = {
  changed: {
    ru: 'Список переноса изменился. Проверьте его и повторите перенос.',
    'uz-Latn': 'Koʻchirish roʻyxati oʻzgardi. Uni tekshirib, qayta koʻchiring.',
  },
  refusedEarlier: {
    ru: 'По одному из товаров сервер не принял прошлую операцию. Откройте «Синхронизация», уберите неудачную попытку и повторите перенос.',
    'uz-Latn':
      'Tovarlardan biri boʻyicha server oldingi amalni qabul qilmadi. «Sinxronlash»ni ochib, oʻsha amalni hal qiling, keyin qayta koʻchiring.',
  },
  tooManyLots: {
    ru: 'В списке слишком много партий товара, за один раз их не перенести. Разделите его на несколько списков.',
    'uz-Latn':
      'Roʻyxatda tovar partiyalari juda koʻp, ularni bir martada koʻchirib boʻlmaydi. Roʻyxatni bir nechtaga boʻling.',
  },
  unsettled: {
    ru: 'Остаток по одному из товаров ещё синхронизируется. Дождитесь завершения синхронизации и повторите перенос.',
    'uz-Latn':
      'Tovarlardan birining qoldigʻi hali sinxronlanmoqda. Sinxronlash tugashini kutib, qayta koʻchiring.',
  },
};

const refusal = (key: keyof typeof refusalTexts) =>
  new TranslatedError((locale) => refusalTexts[key][locale]);

export const changedDraftRefusal = () => refusal('changed');

/** The list as it stands on the screen, and which stored one that is; null when it was never saved. */
export type ShownTransferDraft = TransferDraftSave & { shownUpdatedAt: number | null };

/** Saves the list as it was picked and moves its goods, both or neither. */
export async function executeTransferDraft({ shownUpdatedAt, ...input }: ShownTransferDraft): Promise<void> {
  const { session, user, role, storeContext } = await beginWrite('canTransferInventory');
  return writeChange(session, async (pendingChanges) => {
    const known = await loadForSave(input.id, pendingChanges);
    assertShownDraft(known.stored, shownUpdatedAt);
    const stores = await loadLocalStores(pendingChanges);
    const storeId = await requireTransferStore({ storeContext, role }, stores);
    const save = prepareSave(input, { ...known, storeId });
    assertTransferDraftExecutable(save.draft.lines);

    const [now, transferGroupId] = [Date.now(), generateUuid()];
    const completer = session && user;
    const draft = buildCompletedTransferDraft(save.draft, { now, transferGroupId, completer });
    const lines = executableTransferLines(draft);
    const booking = { now, transferGroupId, stores, initiatingStoreId: storeId, note: draft.note };
    // A seller's phone knows no lots: the server takes them, and until then the pieces only show where they went.
    const isServersTask = session !== null && role === 'seller';
    const stockMovements = isServersTask ? [] : await takeLots(lines, booking, pendingChanges);
    return {
      commands: [
        ...save.commands,
        {
          type: 'transferDraft.execute',
          payload: { draft, stockMovements },
          baseUpdatedAt: save.draft.updatedAt,
        },
      ],
      expectedRows: isServersTask ? await expectMovements(lines, booking, save.givenUp) : [],
      inTransaction: {
        tables: [posDatabase.transferDrafts],
        async run() {
          // A snapshot from the server takes no turn: it may have brought another list meanwhile.
          if (known.stored) assertShownDraft(await loadTransferDraft(known.stored.id), shownUpdatedAt);
          await save.run();
        },
      },
      result: undefined,
    };
  });
}

function assertShownDraft(stored: TransferDraft | null, shownUpdatedAt: number | null): void {
  if (!stored && shownUpdatedAt !== null) throw new Error('Список переноса не найден.');
  if (stored && stored.status !== 'draft') throw new Error('Этот список переноса уже закрыт.');
  if (stored && stored.updatedAt !== shownUpdatedAt) throw changedDraftRefusal();
}

const variantIdsOf = (lines: readonly RoutedGoods[]) => [...new Set(lines.map(({ variantId }) => variantId))];

async function takeLots(
  lines: readonly RoutedGoods[],
  booking: TransferBooking,
  pendingChanges: readonly LocalPendingChange[],
): Promise<StockMovement[]> {
  const [locations, stock] = await Promise.all([
    loadLocalStockLocations(pendingChanges),
    loadVariantStock(variantIdsOf(lines), pendingChanges),
  ]);
  assertTransferLocationsActive(
    lines.flatMap(({ fromLocationId, toLocationId }) => [fromLocationId, toLocationId]),
    locations,
  );
  const movements = buildRoutedTransferMovements({ ...stock, ...booking, lines });
  if (movements.length > collectionSizeLimits.transferDraftMovements) throw refusal('tooManyLots');
  return movements;
}

async function expectMovements(
  lines: readonly RoutedGoods[],
  booking: TransferBooking,
  givenUp: readonly SyncMutation[],
): Promise<ExtraPendingChange[]> {
  await assertStockSettled(variantIdsOf(lines), givenUp);
  // The place of another store is not this one's, not even when that store is closed.
  const others = await readAllRows(posDatabase.stockOverviewStores);
  const stores = [...booking.stores, ...others.map((store) => ({ ...store, status: 'active' as const }))];
  return lines
    .flatMap((line) => carryGoods({ ...line, lotId: null }, { ...booking, stores }))
    .map((payload) => ({ table: 'stockMovements', recordId: payload.id, operation: 'upsert', payload }));
}

/**
 * The server would find other pieces than the seller sees. What it has refused of this very list is tried again here, and
 * a sale that it has refused may wait for just these pieces.
 */
async function assertStockSettled(
  variantIds: readonly string[],
  givenUp: readonly SyncMutation[],
): Promise<void> {
  const refusedSales = (await loadUnresolvedMutations()).filter(
    (mutation) => isCart(mutation) && stockSyncTrustOfMutation(mutation) === 'rejected',
  );
  const trustByVariant = await loadStockSyncTrustByVariant([...givenUp, ...refusedSales]);
  const trusts = variantIds.map((id) => trustByVariant.get(id)).filter((trust) => trust !== undefined);
  if (trusts.some((trust) => trust !== 'pending')) throw refusal('refusedEarlier');
  if (trusts.length > 0) throw refusal('unsettled');
}
