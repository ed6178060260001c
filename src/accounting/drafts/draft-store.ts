import type { Table } from 'dexie';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { toDayKey } from '../../domain/format/days';
import { normalizeOptionalText } from '../../domain/records/names';
import {
  isCorrectionDraft,
  type SaleDraft,
  type SaleDraftLine,
  saleDraftSchema,
} from '../../domain/records/sale-drafts';
import type { SaleType } from '../../domain/records/sales';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { TranslatedError } from '../../domain/text/validation-texts';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { writeWithRoom } from '../../store/row-packs';
import { refreshCurrentStoreContext } from '../../store/store-context';
import { loadRecordsWhere } from '../../store/table-readers';
import { reachDiskSoon, whenTypedIsOnDisk } from '../../store/typed-on-disk';
import { missingStoreError } from '../../sync/queue/missing-store';
import { loadAuthSession } from '../../sync/queue/sync-state';
import {
  assertActiveDraft,
  assertDraftInStoreScope,
  customerIdForSaleType,
  isDraftInStoreScope,
  isStaleDraftDay,
  mergeVariantIntoDraft,
  newSaleDraft,
  recomputeDraftLine,
  type VariantPick,
  withDraftLines,
} from './draft-rules';
import { readManualDayKey } from './manual-days';
import { withMainVariants } from './merged-variants';

/**
 * The open carts. They live on this device only, and every edit is stored at once, in a transaction of its
 * own: two quick taps apply one after the other, and a dying battery takes nothing with it.
 */

/** As it is stored, whatever has become of it. */
export function findSaleDraft(draftId: string): Promise<SaleDraft | undefined> {
  return posDatabase.saleDrafts.get(draftId);
}

export async function loadEditableSaleDraft(
  draftId: string,
  context: LocalCurrentStoreContext | null = null,
): Promise<SaleDraft> {
  const draft = await findSaleDraft(draftId);
  if (!draft) throw new Error('Черновик не найден.');
  assertDraftInStoreScope(draft, context);
  if (draft.status !== 'draft') throw new Error('Этот черновик уже оформлен и больше не редактируется.');
  return draft;
}

export function loadOpenSaleDrafts(): Promise<SaleDraft[]> {
  return posDatabase.saleDrafts.where('status').equals('draft').toArray();
}

/** Answers with the cart's new `updatedAt`: by that a screen which shows the edit at once knows when it has read it. */
async function editDraft(
  draftId: string,
  edit: (draft: SaleDraft, now: number) => SaleDraft,
): Promise<number> {
  const context = await refreshCurrentStoreContext();
  return rewriteDraft([], async (now) => edit(await loadDraftOfToday(draftId, context, now), now));
}

async function rewriteDraft(
  readTables: readonly Table[],
  rewritten: (now: number) => Promise<SaleDraft>,
): Promise<number> {
  const updatedAt = await writeWithRoom(() =>
    posDatabase.transaction('rw', [posDatabase.saleDrafts, ...readTables], async () => {
      const draft = await rewritten(nextEditTime());
      await posDatabase.saleDrafts.put(draft);
      return draft.updatedAt;
    }),
  );
  reachDiskSoon();
  return updatedAt;
}

let lastEditTime = 0;

/** The cart that was worked on last opens first, also when the clock is put back in the course of the day. */
function nextEditTime(): number {
  const now = Date.now();
  const next = Math.max(now, lastEditTime + 1);
  lastEditTime = toDayKey(next) === toDayKey(now) ? next : now;
  return lastEditTime;
}

async function loadDraftOfToday(
  draftId: string,
  context: LocalCurrentStoreContext | null,
  now: number,
): Promise<SaleDraft> {
  return withCurrentDay(await loadEditableSaleDraft(draftId, context), now);
}

/**
 * Whoever edits a cart that was forgotten overnight works on it today: after the edit its day would look chosen. And
 * what is paid right after midnight is sold on the new day, also before the screen has heard of it.
 */
export function withCurrentDay(draft: SaleDraft, now: number): SaleDraft {
  return isStaleDraftDay(draft, now, readManualDayKey(draft.id))
    ? { ...draft, dayKey: toDayKey(now) }
    : draft;
}

/** A cart from before there were stores joins the store that it is shown in, or no command would take it. */
export async function adoptDraftIntoStore(
  draftId: string,
  context: LocalCurrentStoreContext | null,
): Promise<void> {
  if (!context?.storeId) return;
  await posDatabase.transaction('rw', posDatabase.saleDrafts, async () => {
    const draft = await findSaleDraft(draftId);
    if (draft?.status !== 'draft' || draft.storeId || !isDraftInStoreScope(draft, context)) return;
    await posDatabase.saleDrafts.put({ ...draft, storeId: context.storeId });
  });
}

const noStoreTexts = {
  ru: 'Выберите активный магазин перед созданием черновика.',
  'uz-Latn': 'Savdo ochishdan oldin faol doʻkonni tanlang.',
};

export async function createSaleDraft(saleType: SaleType = 'wholesale'): Promise<string> {
  const context = await refreshCurrentStoreContext();
  if (context && !context.storeId) {
    const session = await loadAuthSession();
    throw missingStoreError(session?.user.role, new TranslatedError((locale) => noStoreTexts[locale]));
  }
  const draft = newSaleDraft(saleType, context?.storeId ?? null, nextEditTime());
  await writeWithRoom(() => posDatabase.saleDrafts.add(draft));
  return draft.id;
}

/** The screen always has a cart open; only a correction may leave none behind. */
export async function removeSaleDraft(draftId: string): Promise<void> {
  const context = await refreshCurrentStoreContext();
  await posDatabase.transaction('rw', posDatabase.saleDrafts, async () => {
    const draft = await loadEditableSaleDraft(draftId, context);
    const openHere = (await loadOpenSaleDrafts()).filter((row) => isDraftInStoreScope(row, context));
    if (openHere.length <= 1 && !isCorrectionDraft(draft)) {
      throw new Error('Нельзя убрать последний черновик.');
    }
    await posDatabase.saleDrafts.delete(draftId);
  });
}

export async function addVariantToSaleDraft({
  draftId,
  variantId,
  ...pick
}: VariantPick & { draftId: string; variantId: string }): Promise<void> {
  // A new product or price waits for the server as a pending change; the picker shows it already.
  const [context, pendingChanges] = await Promise.all([
    refreshCurrentStoreContext(),
    loadOverlayPendingChanges(),
  ]);
  const { productVariants, products } = posDatabase;
  await rewriteDraft([productVariants, products], async (now) => {
    const loadDraft = async () =>
      withMainVariants(await loadDraftOfToday(draftId, context, now), pendingChanges);
    const [draft, { variant, product }] = await Promise.all([
      loadDraft(),
      loadGoods(variantId, pendingChanges),
    ]);
    if (!variant) throw new Error('Вариант товара не найден.');
    if (!variant.isActive) throw new Error('Нельзя добавить в черновик неактивный вариант.');
    if (!product) throw new Error('Товар для выбранного варианта не найден.');
    return mergeVariantIntoDraft({ draft, variant, product, pick, now });
  });
}

async function loadGoods(variantId: string, pendingChanges: readonly LocalPendingChange[]) {
  const [variant] = await loadRecordsWhere('productVariants', 'id', [variantId], pendingChanges);
  const [product] = await loadRecordsWhere('products', 'id', [variant?.productId], pendingChanges);
  return { variant, product };
}

export interface SaleDraftDetails {
  customerId?: string | null;
  note?: string | null;
  saleType?: SaleType;
}

/** Absent details stay as they are. */
export function updateSaleDraftDetails({
  draftId,
  ...details
}: SaleDraftDetails & { draftId: string }): Promise<number> {
  return editDraft(draftId, (draft, now) => {
    assertActiveDraft(draft);
    const saleType = details.saleType ?? draft.saleType;
    const customerId = details.customerId === undefined ? draft.customerId : details.customerId;
    return saleDraftSchema.parse({
      ...draft,
      saleType,
      customerId: customerIdForSaleType(saleType, customerId),
      note: details.note === undefined ? draft.note : normalizeOptionalText(details.note),
      updatedAt: now,
    });
  });
}

export function setSaleDraftDay(draftId: string, dayKey: string): Promise<number> {
  return editDraft(draftId, (draft, now) => {
    assertActiveDraft(draft);
    return saleDraftSchema.parse({ ...draft, dayKey, updatedAt: now });
  });
}

export function setSaleDraftLineQuantity(draftId: string, lineId: string, quantity: number): Promise<number> {
  return changeLine(draftId, lineId, { quantity });
}

export function setSaleDraftLinePrice(draftId: string, lineId: string, unitPrice: number): Promise<number> {
  return changeLine(draftId, lineId, { finalUnitPrice: unitPrice });
}

async function changeLine(draftId: string, lineId: string, change: Partial<SaleDraftLine>): Promise<number> {
  // The next start stores once more what was tapped last: it must never find an older tap than the cart holds.
  await whenTypedIsOnDisk();
  return editDraft(draftId, (draft, now) =>
    withDraftLines(
      draft,
      draft.lines.map((line) => (line.id === lineId ? recomputeDraftLine(line, change) : line)),
      now,
    ),
  );
}

export function removeSaleDraftLine(draftId: string, lineId: string): Promise<number> {
  return editDraft(draftId, (draft, now) =>
    withDraftLines(
      draft,
      draft.lines.filter(({ id }) => id !== lineId),
      now,
    ),
  );
}

/** Brings a removed line back; doing it twice changes nothing. */
export function appendSaleDraftLine(draftId: string, line: SaleDraftLine): Promise<number> {
  return editDraft(draftId, (draft, now) =>
    draft.lines.some(({ id }) => id === line.id)
      ? draft
      : withDraftLines(draft, [...draft.lines, recomputeDraftLine(line, {})], now),
  );
}
