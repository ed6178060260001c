import { afterEach, expect, test, vi } from 'vitest';
import { type Random, randomSource } from '../../../tests/random';
import {
  balanceOf,
  closeShop,
  fillDraft,
  openShop,
  readShop,
  shopVariant,
} from '../../accounting/accounting-fixtures';
import { setSaleDraftLinePrice } from '../../accounting/drafts/draft-store';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { recordSettlement } from '../../accounting/payments/settlements';
import { openCorrectionDraft, saveCorrection } from '../../accounting/voids/corrections';
import { createCustomer } from '../../customers/editing/create-customer';
import { toDayKey } from '../../domain/format/days';
import { defaultMoneyConfig } from '../../domain/format/money';
import { posDatabase } from '../../store/database';
import { computeCurrentStoreContext } from '../../store/store-context';
import { testNow, testStoreId } from '../../store/test-device';
import type { DeviceMode } from '../../sync/test-modes';
import { loadSaleDraftPageData } from '../view-model/sale-page-records';
import { buildSaleViewModel } from '../view-model/sale-view-model';
import { findBlocker } from './finalize-sheet-blockers';
import { priceCheckout, startingEntries } from './finalize-sheet-model';
import { buildFinalizeRequest } from './finalize-sheet-request';
import { checkoutWords } from './finalize-sheet-words';

const words = checkoutWords('ru', defaultMoneyConfig);

afterEach(closeShop);

async function openCheckout(draftId: string, random: Random) {
  const data = await loadSaleDraftPageData(draftId, await computeCurrentStoreContext());
  const view = buildSaleViewModel({
    ...data,
    deferCostResolutionToServer: true,
    locale: 'ru',
    moneyConfig: defaultMoneyConfig,
    today: toDayKey(Date.now()),
  });
  const entries = {
    ...startingEntries(view.correction),
    paymentMode: random.pick(['full', 'partial', 'debt'] as const) ?? 'full',
    partialAmountText: String(random.upTo(900)),
    discountText: random.pick(['', '10']) ?? '',
    returnResolution: 'debt-offset' as const,
  };
  return priceCheckout({ ...view, moneyConfig: defaultMoneyConfig, canFixCost: false }, entries, true);
}

/** A sale, a return, or the correction of an earlier sale. */
async function openDraft(customerId: string, random: Random): Promise<string> {
  const sales = (await readShop()).sales.filter(
    ({ status, saleType }) => status === 'finalized' && saleType === 'wholesale',
  );
  const source = random.chance(0.3) ? random.pick(sales) : undefined;
  const corrected = source && (await openCorrectionDraft(source.id).catch(() => null));
  const saleType = random.chance(0.3) ? 'return' : 'wholesale';
  const draftId = corrected ?? (await fillDraft({ customerId, saleType, quantity: 1 + random.upTo(9) }));
  const lineId = (await posDatabase.saleDrafts.get(draftId))?.lines[0]?.id ?? '';
  await setSaleDraftLinePrice(draftId, lineId, 50 + random.upTo(200));
  return draftId;
}

test.each<DeviceMode>(['demo', 'owner', 'seller'])(
  'what the checkout shows is what is booked: %s',
  async (mode) => {
    await openShop(mode);
    await posDatabase.stockMovements
      .where({ variantId: shopVariant.id })
      .modify({ storeId: mode === 'demo' ? null : testStoreId });
    const customerId = await createCustomer({ name: 'Азиз' });
    const random = randomSource(5);
    for (let step = 1; step <= 15; step += 1) {
      vi.setSystemTime(testNow + step * 20_000);
      if (random.chance(0.2)) {
        await recordSettlement({ customerId, paymentAmount: 1 + random.upTo(900), paymentMethod: 'cash' });
      }
      const draftId = await openDraft(customerId, random);
      const isCorrection = Boolean((await posDatabase.saleDrafts.get(draftId))?.correctionSourceSaleId);
      const checkout = await openCheckout(draftId, random);
      expect(findBlocker(checkout, words)).toBeNull();
      const booked = await (isCorrection ? saveCorrection : finalizeSale)({
        ...buildFinalizeRequest(checkout, words),
        draftId,
      });
      expect(booked, `step ${step}`).toMatchObject(
        checkout.kind === 'return'
          ? { customerCreditAmount: checkout.customerCreditAmount }
          : { outstandingAmount: checkout.totalOutstandingAmount },
      );
    }
    const { debt, credit } = balanceOf(customerId, await readShop());
    expect(Math.min(debt, credit)).toBe(0);
  },
);
