import {
  addVariantToSaleDraft,
  createSaleDraft,
  setSaleDraftLinePrice,
  setSaleDraftLineQuantity,
  updateSaleDraftDetails,
} from '../../../src/accounting/drafts/draft-store';
import { finalizeSale } from '../../../src/accounting/finalize/finalize-sale';
import { isDebtEntrySale } from '../../../src/accounting/ledger/reversal-links';
import { recordCreditPayout, voidCreditPayout } from '../../../src/accounting/payments/credit-payouts';
import { voidSettlement } from '../../../src/accounting/payments/settlement-voids';
import { recordSettlement } from '../../../src/accounting/payments/settlements';
import { openCorrectionDraft, saveCorrection } from '../../../src/accounting/voids/corrections';
import { correctDebtEntry, voidSale } from '../../../src/accounting/voids/void-mutators';
import { addCustomerDebt } from '../../../src/customers/editing/add-customer-debt';
import { createCustomer } from '../../../src/customers/editing/create-customer';
import { customerFieldsOf } from '../../../src/customers/editing/customer-input';
import { deleteCustomer } from '../../../src/customers/editing/delete-customer';
import { updateCustomer } from '../../../src/customers/editing/update-customer';
import { posDatabase } from '../../../src/store/database';
import { loadLocalPayments, loadLocalSales } from '../../../src/store/large-tables-in-test';
import { loadLocalCustomerDebtProjections, loadLocalCustomers } from '../../../src/store/table-readers';
import type { Random } from '../../random';
import { anyCustomer, anyVariant, type DeedTable } from './deed';

export const sellingDeeds: DeedTable = {
  sell: [
    16,
    async (random, note) => {
      const draftId = await fillCart(random, note, 'wholesale');
      await finalizeSale({
        draftId,
        paymentAmountNow: random.pick([0, 10_000, 5_000_000]) ?? 0,
        paymentMethod: 'cash',
        additionalDebtAmount: random.pick([0, 0, 15_000]) ?? 0,
      });
      return note;
    },
  ],
  takeBack: [
    6,
    async (random, note) => {
      const draftId = await fillCart(random, note, 'return');
      await finalizeSale({
        draftId,
        paymentAmountNow: 0,
        paymentMethod: null,
        returnResolution: random.pick(['cash', 'debt-offset']) ?? 'cash',
        refundMethod: 'cash',
      });
      return note;
    },
  ],
  collect: [
    4,
    async (random) => {
      const customerId = await anyCustomer(random);
      const paymentAmount = 1_000 * (1 + random.upTo(300));
      await recordSettlement({ customerId, paymentAmount, paymentMethod: 'card' });
    },
  ],
  payOut: [
    3,
    async (random) => {
      const inCredit = (await loadLocalCustomerDebtProjections()).filter((row) => row.creditBalance > 0);
      const customerId = random.pick(inCredit)?.customerId ?? '';
      await recordCreditPayout({ customerId, amount: 1_000 * (1 + random.upTo(20)), method: 'cash' });
    },
  ],
  voidSale: [3, async (random) => voidSale({ saleId: await anyStandingSale(random), reason: 'entry-error' })],
  voidPayment: [
    3,
    async (random) => {
      const kinds = ['settlement', 'credit-payout'];
      const payment = random.pick((await loadLocalPayments()).filter(({ kind }) => kinds.includes(kind)));
      if (!payment) return;
      await (payment.kind === 'settlement' ? voidSettlement(payment.id) : voidCreditPayout(payment.id));
    },
  ],
  addDebt: [
    3,
    async (random, note) => {
      const amount = 1_000 * (1 + random.upTo(200));
      await addCustomerDebt({ customerId: await anyCustomer(random), amount, note });
      return note;
    },
  ],
  correctDebt: [
    3,
    async (random) => {
      const debts = (await loadLocalSales()).filter(
        (sale) => sale.status === 'finalized' && isDebtEntrySale(sale),
      );
      const saleId = random.pick(debts)?.id;
      if (saleId) await correctDebtEntry({ saleId, amount: 1_000 * (1 + random.upTo(200)) });
    },
  ],
  correctSale: [
    3,
    async (random, note) => {
      // Half of the slips are noticed at once.
      const saleId = random.chance(0.5) ? await sellOnDebt(random, note) : await anyWholesale(random);
      const draftId = await openCorrectionDraft(saleId);
      const line = (await posDatabase.saleDrafts.get(draftId))?.lines[0];
      await setSaleDraftLineQuantity(draftId, line?.id ?? '', 1 + random.upTo(5));
      await saveCorrection({ draftId, paymentAmountNow: 0, paymentMethod: null });
    },
  ],
  meetCustomer: [
    3,
    async (_random, note) => {
      await createCustomer({ name: note });
      return note;
    },
  ],
  editCustomer: [
    3,
    async (random, note) => {
      const customer = random.pick(await loadLocalCustomers());
      if (!customer) return;
      const opened = customerFieldsOf(customer);
      await updateCustomer(customer.id, { ...opened, shopName: note, opened });
    },
  ],
  hideCustomer: [2, async (random) => deleteCustomer(await anyCustomer(random))],
};

async function fillCart(random: Random, note: string, saleType: 'wholesale' | 'return'): Promise<string> {
  const draftId = await createSaleDraft(saleType);
  const quantity = 1 + random.upTo(4);
  await addVariantToSaleDraft({ draftId, variantId: await anyVariant(random), quantity });
  const line = (await posDatabase.saleDrafts.get(draftId))?.lines[0];
  // A price of its own keeps two sales of a day from being taken for one.
  await setSaleDraftLinePrice(draftId, line?.id ?? '', 50_000 + random.upTo(100_000));
  await updateSaleDraftDetails({ draftId, customerId: await anyCustomer(random), note });
  return draftId;
}

async function sellOnDebt(random: Random, note: string): Promise<string> {
  const draftId = await fillCart(random, note, 'wholesale');
  return (await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null })).saleId;
}

async function anyWholesale(random: Random): Promise<string> {
  const sales = (await loadLocalSales()).filter(
    ({ status, originType, saleType }) =>
      status === 'finalized' && originType === 'sale' && saleType === 'wholesale',
  );
  return random.pick(sales)?.id ?? '';
}

async function anyStandingSale(random: Random): Promise<string> {
  return random.pick((await loadLocalSales()).filter(({ status }) => status === 'finalized'))?.id ?? '';
}
