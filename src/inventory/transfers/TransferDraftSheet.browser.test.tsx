import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { closeShop, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import { defaultStoreLocationId as shopId } from '../../domain/records/locations';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { loadLocalStockMovements } from '../../store/large-tables-in-test';
import { onHandAtLocation } from '../../store/stock-balances';
import { loadLocalStockLocations } from '../../store/table-readers';
import { writeTurnLockName } from '../../sync/queue/lock-names';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { useLiveQuery } from '../../ui/use-live-query';
import { addProductToMapCell } from '../map/map-cell-contents';
import { createMapLevel } from '../map/map-level';
import { saveWarehouseMapLevel } from '../map/save-map-level';
import { createContainerLocation } from '../stock/location-mutators';
import { deleteTransferDraft } from '../transfer-lists/delete-transfer-draft';
import { saveTransferDraft } from '../transfer-lists/save-transfer-draft';
import { loadTransferLists } from '../transfer-lists/stored-drafts';
import { setVariantPiecesPerPack } from '../variant-settings';
import { TransferDraftSheet } from './TransferDraftSheet';
import type { TransferDraftSheetProps } from './transfer-sheet-props';

vi.mock('../variant-settings', { spy: true });

let view: RenderedView | undefined;
afterEach(() => {
  view?.unmount();
  closeShop();
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const goods = {
  variantId: shopVariant.id,
  productLabel: 'Куртка',
  variantLabel: 'Чёрный',
  piecesPerPack: 10 as number | null,
};

function LiveSheet(props: Omit<TransferDraftSheetProps, 'drafts' | 'refusedDrafts'>) {
  const lists = useLiveQuery(() => loadTransferLists(), []);
  const drafts = lists?.drafts.filter(({ status }) => status === 'draft') ?? [];
  return <TransferDraftSheet {...props} drafts={drafts} refusedDrafts={lists?.refusedDrafts ?? []} />;
}

async function openSheet({
  onClose = () => {},
  ...label
}: Partial<typeof goods & { onClose: () => void }> = {}) {
  const warehouseId = await createContainerLocation('C9');
  const locations = await loadLocalStockLocations();
  const shownGoods = { ...goods, ...label };
  const row = { ...shownGoods, productId: '', category: null, searchText: 'куртка', totalOnHand: 40 };
  view = renderInTest(
    <LiveSheet
      historyDrafts={[]}
      historyLocations={locations}
      historyStores={null}
      historyStaffProfiles={[]}
      locationOptions={locations}
      defaultToLocationId={warehouseId}
      rows={[{ ...row, onHandByLocationId: { [shopId]: 40 } }]}
      lineLabels={[shownGoods]}
      storeSelectionRequired={false}
      currentStoreLabel={null}
      onConfirmCurrentStore={async () => {}}
      canManageProductPack
      canEditMapCells
      sellerStoreLocationId={null}
      onClose={onClose}
    />,
  );
  return warehouseId;
}

async function addPieces(pieces: string) {
  await button('Добавить товар').click();
  await button('Настроить Куртка Чёрный').click();
  await page.getByLabelText('Штуки для Куртка Чёрный').fill(pieces);
  await userEvent.keyboard('{Enter}');
}

const savedLists = () => expect.poll(async () => (await loadTransferLists()).drafts);

/** A list of 12 pieces, as it is stored. */
async function putTogether() {
  await button('Новый список').click();
  await addPieces('12');
  await button('К списку · 1').click();
  await expect.element(page.getByText('Черновик сохранён')).toBeVisible();
  const [stored] = (await loadTransferLists()).drafts;
  if (!stored) throw new Error('It was saved.');
  return stored;
}

test('a list is put together, follows another phone, and is carried over with two quick taps once', async () => {
  await openShop('demo');
  const warehouseId = await openSheet();
  const stored = await putTogether();
  await expect.element(page.getByText('1 пач. + 2 шт.')).toBeVisible();
  const added = { variantId: shopVariant.id, fromLocationId: shopId, toLocationId: warehouseId, quantity: 3 };
  await saveTransferDraft({ ...stored, opened: stored, lines: [...stored.lines, added] });
  await button('Перенести · 15 шт.').dblClick();
  await expect.element(page.getByText('Перенос сохранён: 15 шт.')).toBeVisible();
  expect(onHandAtLocation(await loadLocalStockMovements(), shopVariant.id, warehouseId)).toBe(15);
});

test('a list that is being carried over can no longer be changed', async () => {
  await openShop('owner');
  await openSheet();
  await putTogether();
  const removal = button(/^Убрать из списка/);
  await expect.element(removal).toBeVisible();
  let finish = () => {};
  const finished = new Promise<void>((resolve) => {
    finish = resolve;
  });
  void withCrossTabLock(writeTurnLockName, () => finished);
  await button('Перенести · 12 шт.').click();
  expect(removal.element().closest('[inert]')).not.toBeNull();
  finish();
  await expect.element(page.getByText('Перенос сохранён: 12 шт.')).toBeVisible();
});

test('a transfer that the server refuses while the sheet is open is no longer called saved', async () => {
  await openShop('owner');
  await openSheet();
  await putTogether();
  await button('Перенести · 12 шт.').click();
  const success = page.getByText('Перенос сохранён: 12 шт.');
  await expect.element(success).toBeVisible();
  const { syncMutations } = posDatabase;
  await syncMutations
    .filter(({ command }) => command.type === 'transferDraft.execute')
    .modify({ status: 'rejected' });
  await expect.element(button(/^Список переноса/)).toBeVisible();
  await expect.element(success).not.toBeInTheDocument();
});

test('what is typed for the next list stays when the pack of the one before is saved', async () => {
  await openShop('demo');
  await openSheet({ piecesPerPack: null });
  let finish = () => {};
  const saving = new Promise<void>((resolve) => {
    finish = resolve;
  });
  vi.mocked(setVariantPiecesPerPack).mockReturnValueOnce(saving);
  const openGoods = async () => {
    await button('Новый список').click();
    await button('Добавить товар').click();
    await button('Настроить Куртка Чёрный').click();
  };
  await openGoods();
  await page.getByLabelText('Штук в пачке для Куртка Чёрный').fill('12');
  await page.getByLabelText('Штуки для Куртка Чёрный').fill('1');
  await userEvent.keyboard('{Enter}');
  await savedLists().toHaveLength(1);
  await page.getByRole('tab', { name: 'Черновики' }).click();
  await openGoods();
  await page.getByLabelText('Штуки для Куртка Чёрный').fill('5');
  finish();
  await userEvent.keyboard('{Enter}');
  await savedLists().toHaveLength(2);
});

test('what another phone adds at the same moment is shown before it is carried over', async () => {
  await openShop('demo');
  const warehouseId = await openSheet();
  const stored = await putTogether();
  await button('Название и заметка').click();
  const added = { variantId: shopVariant.id, fromLocationId: shopId, toLocationId: warehouseId, quantity: 3 };

  await page.getByLabelText('Заметка').fill('к обеду');
  const elsewhere = saveTransferDraft({ ...stored, opened: stored, lines: [...stored.lines, added] });
  (button('Перенести · 12 шт.').element() as HTMLElement).click();
  await elsewhere;
  await expect.element(page.getByRole('alert')).toHaveTextContent('Список переноса изменился.');
  await expect.element(button('Перенести · 15 шт.')).toBeEnabled();
  expect(onHandAtLocation(await loadLocalStockMovements(), shopVariant.id, warehouseId)).toBe(0);
});

test('a list that another phone deletes goes with a word', async () => {
  await openShop('demo');
  await openSheet();
  await deleteTransferDraft((await putTogether()).id);
  await expect.element(page.getByRole('alert')).toHaveTextContent('Этот список уже перенесли или удалили.');
  await addPieces('1');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await savedLists().toHaveLength(1);
});

test('“back” closes the open shelf before it leaves the map for the list', async () => {
  await openShop('demo');
  const locationId = await openSheet();
  await saveWarehouseMapLevel(addProductToMapCell(createMapLevel({ locationId }), 1, 1, shopVariant.id));
  const lines = [
    { variantId: shopVariant.id, fromLocationId: locationId, toLocationId: shopId, quantity: 3 },
  ];
  await saveTransferDraft({ title: 'Утро', lines });
  await button(/^Утро/).click();
  await button('Показать на карте Куртка Чёрный').click();
  await button('Открыть ячейку').click();
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Открыть ячейку')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Перенести · 3 шт.')).toBeVisible();
});

test('the only variant of a product needs no name', async () => {
  await openShop('demo');
  await openSheet({ variantLabel: '' });
  await button('Новый список').click();
  await button('Добавить товар').click();
  await expect.element(button(/^Настроить Куртка/)).toHaveTextContent('местопачка 10 шт.');
  await button(/^Настроить Куртка/).click();
  await page.getByLabelText(/^Штуки для Куртка/).fill('1');
  await userEvent.keyboard('{Enter}');
  await button('К списку · 1').click();
  await expect.element(page.getByText('План: 1 шт.')).toBeVisible();
  await expect.element(page.getByText(shopVariant.id)).not.toBeInTheDocument();
  await savedLists().toHaveLength(1);
});

test('more than there is can neither be added nor carried over; an empty list is left with a word', async () => {
  await openShop('demo');
  const onClose = vi.fn();
  const warehouseId = await openSheet({ onClose });
  await button('Новый список').click();
  await addPieces('41');
  await expect.element(page.getByText('можно добавить не больше: 4 пач.')).toBeVisible();
  await expect.element(button('Добавить Куртка Чёрный')).toBeDisabled();
  // As the phone's "back" does: out of the goods, not out of the whole sheet.
  await userEvent.keyboard('{Escape}');
  await button('Название и заметка').click();
  await page.getByLabelText('Название').fill('Утро');
  await button('Закрыть').first().click();
  await expect.element(page.getByText('Закрыть пустой список?')).toBeVisible();
  await button('Выйти').click();
  expect(onClose).toHaveBeenCalledOnce();
  expect((await loadTransferLists()).drafts).toEqual([]);
  expect(onHandAtLocation(await loadLocalStockMovements(), shopVariant.id, warehouseId)).toBe(0);
});
