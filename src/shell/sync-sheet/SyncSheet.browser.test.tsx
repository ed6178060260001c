import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { closeShop, fillDraft, openShop } from '../../accounting/accounting-fixtures';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { createCustomer } from '../../customers/editing/create-customer';
import { newCustomerFormName } from '../../customers/editing/new-customer-form';
import type { ServerCommandStatus } from '../../domain/commands/wire';
import type { UserRole } from '../../domain/records/app-settings';
import { purchaseSchema } from '../../domain/records/procurement';
import { persistentStore, unfinishedWorkPrefix } from '../../platform/key-value-store';
import { purchaseEditName } from '../../procurement/purchases/sheets/returned-forms';
import { type SyncContextValue, syncContext } from '../../session/SyncProvider';
import { posDatabase } from '../../store/database';
import { storedMutation, testId, testNow, testSession } from '../../store/test-device';
import { samplePayloads } from '../../sync/command-fixtures';
import { runSync } from '../../sync/exchange/run-sync';
import { markAwaitingGround } from '../../sync/queue/mutations';
import { registerSyncRun } from '../../sync/queue/queue';
import { answerRequests } from '../../sync/test-network';
import { refusal, serve } from '../../sync/test-server';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { isReturnedForm, returnToForm } from '../../ui/use-unsaved-form';
import { SyncSheet } from './SyncSheet';
import { useSyncSheet } from './use-sync-sheet';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const sheet = page.getByRole('dialog', { name: 'Синхронизация' });

let view: RenderedView;
/** What the server's journal says of the sale that it cannot take. */
let askJournal: (commandId: string) => Response;
let stuckId: string;
let laterId: string;

function Screen() {
  const sync = useSyncSheet('/', null);
  return sync.isOpen ? (
    <SyncSheet state={sync} />
  ) : (
    <button type="button" onClick={sync.open}>
      {sync.issues.label}
    </button>
  );
}

function screenOf(role: UserRole) {
  const context = {
    remoteEnabled: true,
    session: testSession({ role }),
    syncState: null,
  } as SyncContextValue;
  return (
    <syncContext.Provider value={context}>
      <MemoryRouter>
        <Screen />
      </MemoryRouter>
    </syncContext.Provider>
  );
}

async function sellOnCredit(quantity: number): Promise<string> {
  await finalizeSale({ draftId: await fillDraft({ quantity }), paymentAmountNow: 0, paymentMethod: 'cash' });
  const newest = await posDatabase.syncMutations.orderBy('createdAt').last();
  return newest?.id ?? '';
}

const statusOf = async (id: string) => (await posDatabase.syncMutations.get(id))?.status;

async function syncEveryFiveMinutes(times: number): Promise<void> {
  const attemptCount = async () => (await posDatabase.syncMutations.get(stuckId))?.attemptCount ?? 0;
  for (let run = 1; run <= times; run += 1) {
    const before = await attemptCount();
    vi.setSystemTime(Date.now() + 5 * 60_000);
    // A run that is still under way takes the place of the first one.
    await expect.poll(async () => runSync().then(attemptCount)).toBeGreaterThan(before);
  }
}

async function answerFromJournal(status: ServerCommandStatus['status'], errorMessage: string): Promise<void> {
  const stored = await posDatabase.syncMutations.get(stuckId);
  if (!stored) throw new Error('The sale waits.');
  const { commandId, deviceId, type, payloadHash } = stored.command;
  askJournal = () =>
    Response.json({ commandId, deviceId, type, payloadHash, status, errorCode: null, errorMessage });
}

/** The server breaks over the first of a customer's two sales whenever it gets it. */
beforeEach(async () => {
  await openShop('seller');
  registerSyncRun(async () => undefined);
  stuckId = await sellOnCredit(1);
  vi.setSystemTime(testNow + 1_000);
  laterId = await sellOnCredit(2);
  registerSyncRun(runSync);
  askJournal = () => refusal(404);
  serve({
    push: (commandId) => (commandId === stuckId ? refusal(500) : {}),
    journal: (commandId) => askJournal(commandId),
  });
  view = renderInTest(screenOf('seller'));
});
afterEach(() => {
  view.unmount();
  closeShop();
});

test('a sale that the server never takes holds up the next one for minutes only, and can be looked up and given up', async () => {
  await button('Синхронизация: 2').click();
  await syncEveryFiveMinutes(6);
  await expect.element(sheet).toHaveTextContent(/Сервер пока не принял операций: 1/);
  expect(button('Проверить').elements()).toEqual([]);

  await syncEveryFiveMinutes(1);
  expect(await statusOf(laterId)).toBe('confirmed');
  askJournal = () => new Response('<h1>Not Found</h1>', { status: 404 });
  await button('Проверить').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/Не удалось проверить/);
  expect(await statusOf(stuckId)).toBe('retryable');

  askJournal = () => refusal(404);
  await button('Проверить').click();
  await expect.element(sheet).toHaveTextContent(/На сервере этой операции нет/);
  await button('Отменить продажу').click();
  await expect.element(sheet).toHaveTextContent(/Продажа удалится с телефона и не попадёт в отчёт/);
  expect(await statusOf(stuckId)).toBe('rejected');
  await button('Да, отменить').click();
  await expect.element(sheet).toHaveTextContent(/Проблем не найдено/);
  expect(await statusOf(stuckId)).toBe('superseded');
});

test.each<[ServerCommandStatus['status'], string, string]>([
  ['applied', 'confirmed', 'Проблем не найдено'],
  ['rejected', 'rejected', 'Товара нет.'],
  ['pending', 'retryable', 'Сервер ещё обрабатывает эту команду.'],
])('what the journal calls %s becomes %s', async (status, outcome, text) => {
  await syncEveryFiveMinutes(7);
  await answerFromJournal(status, text);
  await button('Синхронизация: 1').click();
  await button('Проверить').click();
  await expect.element(sheet).toHaveTextContent(text);
  expect(await statusOf(stuckId)).toBe(outcome);
});

test('a sale that the server had refused before it was restored stands open again as its cart', async () => {
  await posDatabase.syncMutations.update(stuckId, { status: 'conflict', restoreReplayRequired: true });
  await answerFromJournal('rejected', 'Товара нет.');
  await button('Проверить и вернуть данные сервера').click();
  await expect.poll(() => statusOf(stuckId)).toBe('superseded');
  expect(await posDatabase.saleDrafts.toArray()).toContainEqual(
    expect.objectContaining({ status: 'draft', lines: [expect.objectContaining({ quantity: 1 })] }),
  );
});

test('a seller gets the new customer that was refused back in his form, or what he has bought would wait for ever', async () => {
  registerSyncRun(async () => undefined);
  const id = await createCustomer({ name: 'Азиз' });
  const mutation = await posDatabase.syncMutations.orderBy('createdAt').last();
  await posDatabase.syncMutations.update(mutation?.id ?? '', {
    status: 'rejected',
    authoritativeRefreshAt: testNow,
  });
  await button('Открыть и исправить').click();
  await expect.poll(() => isReturnedForm(newCustomerFormName)).toBe(true);
  expect(persistentStore.read(`${unfinishedWorkPrefix}${newCustomerFormName}`)).toContain(id);
});

test('whoever sends a refused entry again without a connection reads that there is none', async () => {
  const type = 'purchase.set-estimated-arrival';
  const refused = { id: testId(10), status: 'rejected', authoritativeRefreshAt: testNow } as const;
  await posDatabase.syncMutations.clear();
  await posDatabase.syncMutations.put(storedMutation({ type, payload: samplePayloads[type] }, refused));
  view.rerender(screenOf('owner'));
  answerRequests(() => Promise.reject(new TypeError('Failed to fetch')));
  await button('Обновить данные и повторить').click();
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent(/^Нет связи с сервером\. Подключите телефон/);
});

test('whoever is kept from an awaited form by another refused entry reads that it comes first, and it stays', async () => {
  const type = 'purchase.receive';
  const payload = samplePayloads[type];
  const { id } = payload.purchase;
  const received = storedMutation({ type, payload }, { id: testId(10) });
  const waiting = storedMutation({ type, payload }, { id: testId(11), createdAt: testNow + 1 });
  await posDatabase.syncMutations.clear();
  await posDatabase.syncMutations.bulkPut([
    { ...received, status: 'conflict', authoritativeRefreshAt: testNow },
    { ...markAwaitingGround(waiting, testNow, 'Куртка'), awaitedEdits: { [purchaseEditName(id)]: 'Куртка' } },
  ]);
  await posDatabase.purchases.put(purchaseSchema.parse(payload.purchase));
  returnToForm({ name: purchaseEditName(id), form: {}, path: '', recordIds: [] });
  view.rerender(screenOf('owner'));
  await button('Обновить данные и повторить').first().click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/сначала решите, что делать с другой/);
  expect(await statusOf(received.id)).toBe('conflict');
});

test('whoever gives up what another window has settled already is told so, and the sheet closes', async () => {
  await posDatabase.syncMutations.delete(laterId);
  await posDatabase.syncMutations.update(stuckId, { status: 'rejected', authoritativeRefreshAt: testNow });
  await button('Отменить продажу').click();
  const confirm = button('Да, отменить').element() as HTMLElement;
  await posDatabase.syncMutations.update(stuckId, { status: 'superseded' });
  confirm.click();
  await expect.element(page.getByText('С этой операцией уже разобрались.')).toBeVisible();
  await expect.element(sheet).not.toBeInTheDocument();
});
