import { afterEach, describe, expect, test, vi } from 'vitest';
import { type Random, randomSource } from '../../tests/random';
import type { Payment } from '../domain/records/payments';
import type { Sale } from '../domain/records/sales';
import { posDatabase } from '../store/database';
import { stockBalanceByVariant } from '../store/stock-balances';
import { testNow } from '../store/test-device';
import type { DeviceMode } from '../sync/test-modes';
import {
  balanceOf,
  closeShop,
  fillDraft,
  firstCustomerId,
  openShop,
  readShop,
  secondCustomerId,
  shopVariant,
  startingStock,
} from './accounting-fixtures';
import {
  setSaleDraftLinePrice,
  setSaleDraftLineQuantity,
  updateSaleDraftDetails,
} from './drafts/draft-store';
import { finalizeSale } from './finalize/finalize-sale';
import { type AccountingRows, collectedPaymentEffect } from './ledger/customer-ledger';
import { findVoidedCreditPayoutIds, findVoidedSettlementIds } from './ledger/voided-payments';
import { recordCreditPayout, voidCreditPayout } from './payments/credit-payouts';
import { voidSettlement } from './payments/settlement-voids';
import { recordSettlement } from './payments/settlements';
import { openCorrectionDraft, saveCorrection } from './voids/corrections';
import { correctDebtEntry, voidSale } from './voids/void-mutators';

const customerIds = [firstCustomerId, secondCustomerId];

afterEach(closeShop);

/** Two phones work at the same counter; one clock is up to 90 seconds ahead of the other. */
function tick(random: Random): void {
  const trueTime = 1_000 * (1 + random.upTo(20));
  realNow += trueTime;
  vi.setSystemTime(realNow + (random.upTo(2) === 0 ? 0 : skew));
}
let realNow = 0;
let skew = 0;

/** What the customer owes, by hand: what he got, less what he brought back, less the money he left here. */
function expectedBalance(
  customerId: string,
  { sales, payments, paymentAllocations }: AccountingRows,
): number {
  const salesById = new Map(sales.map((sale) => [sale.id, sale]));
  const undone = new Set([
    ...findVoidedCreditPayoutIds(payments),
    ...findVoidedSettlementIds({ sales, payments, paymentAllocations }),
  ]);
  const goods = sales
    .filter((sale) => sale.customerId === customerId && sale.status === 'finalized')
    .reduce((sum, sale) => sum + (sale.saleType === 'return' ? -sale.total : sale.total), 0);
  const stands = (payment: Payment) =>
    !undone.has(payment.id) &&
    (payment.saleId === null || salesById.get(payment.saleId)?.status === 'finalized');
  const money = payments
    .filter((payment) => payment.customerId === customerId && stands(payment))
    .reduce((sum, payment) => sum + collectedPaymentEffect(payment), 0);
  return goods - money;
}

type Shop = Awaited<ReturnType<typeof readShop>>;

/**
 * The demo has only its rows. A seller has only the balances that the server sends and that he changes, because the
 * server spreads his money over the sales. The owner has both.
 */
function knownBalances(customerId: string, shop: Shop, mode: DeviceMode): { debt: number; credit: number }[] {
  const shown = shop.debtProjections
    .filter((row) => row.customerId === customerId)
    .map(({ outstandingBalance: debt, creditBalance: credit }) => ({ debt, credit }));
  return mode === 'seller' ? shown : [balanceOf(customerId, shop), ...shown];
}

async function checkEverything(step: string, mode: DeviceMode): Promise<void> {
  const shop = await readShop();
  for (const customerId of customerIds) {
    const owed = expectedBalance(customerId, shop);
    for (const { debt, credit } of knownBalances(customerId, shop, mode)) {
      expect(debt - credit, `${step}: balance`).toBe(owed);
      expect(Math.min(debt, credit), `${step}: credit is spent on debt`).toBe(0);
    }
  }
  const piecesOf = (sale: Sale) =>
    shop.saleLines
      .filter(({ saleId }) => saleId === sale.id)
      .reduce((sum, { quantity }) => sum + quantity, 0);
  const moved = openRecords(shop.sales).reduce(
    (sum, sale) => sum + (sale.saleType === 'return' ? piecesOf(sale) : -piecesOf(sale)),
    0,
  );
  const onHand = stockBalanceByVariant(shop.stockMovements).get(shopVariant.id);
  expect(onHand, `${step}: stock`).toBe(startingStock + moved);
}

async function draftFor(
  random: Random,
  customerId: string,
  saleType: 'wholesale' | 'return',
): Promise<string> {
  const draftId = await fillDraft({ saleType, customerId, quantity: 1 + random.upTo(9) });
  const line = (await posDatabase.saleDrafts.get(draftId))?.lines[0];
  // A price of its own keeps two sales of a day from being taken for one.
  await setSaleDraftLinePrice(draftId, line?.id ?? '', 50 + random.upTo(200));
  return draftId;
}

const openRecords = (sales: readonly Sale[]) => sales.filter(({ status }) => status === 'finalized');

const actions: ((random: Random, customerId: string) => Promise<unknown>)[] = [
  async (random, customerId) =>
    finalizeSale({
      draftId: await draftFor(random, customerId, 'wholesale'),
      paymentAmountNow: random.pick([0, 100, 500, 3_000]) ?? 0,
      paymentMethod: 'cash',
      purchaseDiscountAmount: random.pick([0, 0, 20]) ?? 0,
      additionalDebtAmount: random.pick([0, 0, 0, 150]) ?? 0,
    }),
  async (random, customerId) =>
    finalizeSale({
      draftId: await draftFor(random, customerId, 'return'),
      paymentAmountNow: 0,
      paymentMethod: null,
      returnResolution: random.pick(['cash', 'debt-offset', 'debt-offset']) ?? 'cash',
      refundMethod: 'cash',
    }),
  (random, customerId) =>
    recordSettlement({ customerId, paymentAmount: 1 + random.upTo(1_500), paymentMethod: 'card' }),
  (random, customerId) => recordCreditPayout({ customerId, amount: 1 + random.upTo(300), method: 'cash' }),
  async (random) => {
    const sale = random.pick(openRecords((await readShop()).sales));
    if (sale) await voidSale({ saleId: sale.id, reason: 'entry-error' });
  },
  async (random) => {
    const settlements = (await readShop()).payments.filter(({ kind }) => kind === 'settlement');
    const settlement = random.pick(settlements);
    if (settlement) await voidSettlement(settlement.id);
  },
  async (random) => {
    const payouts = (await readShop()).payments.filter(({ kind }) => kind === 'credit-payout');
    const payout = random.pick(payouts);
    if (payout) await voidCreditPayout(payout.id);
  },
  async (random) => {
    const debts = (await readShop()).sales.filter((sale) => sale.originType === 'opening-balance');
    const debt = random.pick(openRecords(debts));
    if (debt) await correctDebtEntry({ saleId: debt.id, amount: 1 + random.upTo(400) });
  },
  async (random, customerId) => {
    const sale = random.pick(openRecords((await readShop()).sales));
    if (!sale) return;
    const draftId = await openCorrectionDraft(sale.id);
    const line = (await posDatabase.saleDrafts.get(draftId))?.lines[0];
    await setSaleDraftLineQuantity(draftId, line?.id ?? '', 1 + random.upTo(9));
    await updateSaleDraftDetails({ draftId, customerId });
    await saveCorrection({ draftId, paymentAmountNow: random.pick([0, 200]) ?? 0, paymentMethod: 'cash' });
  },
];

describe.each<{ mode: DeviceMode; seeds: number }>([
  { mode: 'demo', seeds: 6 },
  { mode: 'owner', seeds: 3 },
  { mode: 'seller', seeds: 3 },
])('$mode', ({ mode, seeds }) => {
  test('after every step of a random day the balances and the stock are what the records say', async () => {
    for (let seed = 1; seed <= seeds; seed += 1) {
      await openShop(mode);
      const random = randomSource(seed);
      realNow = testNow;
      skew = random.upTo(90_000);
      for (let step = 0; step < 30; step += 1) {
        tick(random);
        const index = random.upTo(actions.length);
        const name = `seed ${seed}, step ${step}, action ${index}`;
        const refusal = await actions[index]?.(random, customerIds[random.upTo(2)] ?? '').then(
          () => null,
          (error: Error) => error.message,
        );
        await checkEverything(`${name} ${refusal ?? ''}`, mode);
      }
    }
  }, 120_000);

  test('voiding everything, the latest first, leads back to the start', async () => {
    await openShop(mode);
    const random = randomSource(7);
    realNow = testNow;
    skew = 60_000;
    const customerId = firstCustomerId;
    await recordSettlement({ customerId, paymentAmount: 700, paymentMethod: 'cash' });
    for (let step = 0; step < 12; step += 1) {
      tick(random);
      const saleType = random.upTo(3) > 0 ? 'wholesale' : 'return';
      await finalizeSale({
        draftId: await draftFor(random, customerId, saleType),
        paymentAmountNow: saleType === 'return' ? 0 : random.upTo(50),
        paymentMethod: 'cash',
        refundMethod: 'cash',
      });
    }

    const sales = openRecords((await readShop()).sales).toSorted((a, b) => b.finalizedAt - a.finalizedAt);
    for (const { id: saleId } of sales) {
      tick(random);
      await voidSale({ saleId, reason: 'other' });
    }
    tick(random);
    const { creditAfter } = await recordCreditPayout({ customerId, amount: 700, method: 'cash' });

    expect(creditAfter).toBe(0);
    expect(openRecords((await readShop()).sales)).toEqual([]);
    await checkEverything('all voided', mode);
  }, 60_000);
});
