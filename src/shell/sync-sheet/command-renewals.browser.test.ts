import { expect, test } from 'vitest';
import type { CommandType } from '../../domain/commands/command-payloads';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { setPurchaseEstimatedArrival } from '../../procurement/commands/purchases';
import { voidPurchaseReceipt } from '../../procurement/commands/receipt-voids';
import {
  locationId,
  openProcurementShop,
  order,
  receive,
  today,
} from '../../procurement/commands/shop-fixtures';
import { deletePurchaseShortage, recordPurchaseShortage } from '../../procurement/commands/shortages';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import type { RenewCommand } from '../../sync/exchange/renewal';
import { isRenewable } from '../../sync/queue/situation';
import { commandRenewals } from './command-renewals';

type OrderedLine = Awaited<ReturnType<typeof order>>;

/** Each change is refused, and meanwhile somebody else has done the same, or what it needs is gone. */
const overtaken: [string, string, (line: OrderedLine) => Promise<unknown>][] = [
  [
    'Эта приёмка уже аннулирована.',
    'Bu qabul allaqachon bekor qilingan.',
    async (line) => voidPurchaseReceipt(await receive(line, 5)),
  ],
  [
    'Эта недостача уже аннулирована.',
    'Bu kamomad allaqachon bekor qilingan.',
    async (line) => {
      const shortage = { ...line, quantityPieces: 5, dayKey: today(), note: null };
      await deletePurchaseShortage(await recordPurchaseShortage(shortage));
    },
  ],
  [
    'Закупка не найдена.',
    'Xarid topilmadi.',
    async ({ purchaseId }) => {
      await setPurchaseEstimatedArrival({ purchaseId, estimatedArrivalDayKey: today() });
      await posDatabase.localPendingChanges.clear();
    },
  ],
  [
    'Выбранная локация недоступна.',
    'Tanlangan joy mavjud emas.',
    async (line) => {
      await receive(line, 5);
      await posDatabase.stockLocations.update(locationId, { isActive: false });
    },
  ],
  [
    'Сначала выберите текущий магазин для складской операции.',
    'Ombor amali uchun avval joriy doʻkonni tanlang.',
    async (line) => {
      await receive(line, 5);
      await posDatabase.stores.clear();
    },
  ],
];

test.each(overtaken)(
  'whoever sends again what no longer fits reads «%s» or «%s»',
  async (ru, uz, overtake) => {
    await openProcurementShop('owner');
    await overtake(await order());
    const refused = (await posDatabase.syncMutations.orderBy('createdAt').last())?.command;
    if (!refused || !isRenewable(refused.type)) throw new Error('It is made anew.');
    const renew = commandRenewals[refused.type] as RenewCommand<CommandType>;
    const failure = await renew(refused, await loadOverlayPendingChanges()).catch((error: unknown) => error);
    expect(localizedValidationMessage(failure, 'ru', '')).toBe(ru);
    expect(localizedValidationMessage(failure, 'uz-Latn', '')).toBe(uz);
  },
);
