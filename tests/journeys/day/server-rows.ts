// The same figures once more, from the rows that the server holds.
import { toDayKey } from '../../../src/domain/format/days';
import { generateUuid } from '../../../src/domain/records/ids';
import { defaultStoreLocationId } from '../../../src/domain/records/locations';
import type { PaymentKind } from '../../../src/domain/records/payments';
import { monthRangeOfDayKey } from '../../../src/office/reports/period/quick-periods';
import { type Business, listOf, onHand, writeRow } from '../../server/business';
import { balancesByHand, supplierBalances } from '../books';
import type { Notebook } from './notebook';

const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0);

/**
 * Builds the notebook's own shape, names as keys, so that the two can be compared whole. A
 * customer without a balance gets 0, as a settled one has.
 */
export function figuresOf(business: Business) {
  const balances = balancesByHand(business);
  // These amounts are matched to suppliers by position below, so supplierBalances has to keep the
  // order in which listOf gives the suppliers.
  const owed = supplierBalances(business).map(({ byHand }) => byHand / 10_000);
  return {
    goods: goodsOf(business),
    customers: Object.fromEntries(
      listOf(business, 'customers').map(({ id, name }) => [name, balances.get(id) ?? 0]),
    ),
    suppliers: Object.fromEntries(
      listOf(business, 'suppliers').map(({ name }, index) => [name, owed[index] ?? 0]),
    ),
    day: dayOf(business),
  };
}

/**
 * Starts from the stock lots, so goods that never had a lot are left out. Lots with the same model
 * name fall under one key, and the last of them gives the figures and the cost.
 */
function goodsOf(business: Business): Notebook['goods'] {
  const places = listOf(business, 'stockLocations').map(({ id }) => id);
  // Every place but the default store counts as warehouse, and their stocks are added together.
  const warehouses = places.filter((id) => id !== defaultStoreLocationId);
  const stocked = listOf(business, 'stockLots').map(({ variantId, unitCost }) => {
    const variant = listOf(business, 'productVariants').find(({ id }) => id === variantId);
    const product = listOf(business, 'products').find(({ id }) => id === variant?.productId);
    const shop = onHand(business, variantId, defaultStoreLocationId);
    const warehouse = sum(warehouses.map((placeId) => onHand(business, variantId, placeId)));
    return [product?.modelName ?? '', { shop, warehouse, cost: unitCost }] as const;
  });
  return Object.fromEntries(stocked);
}

function dayOf(business: Business): Notebook['day'] {
  const today = toDayKey(Date.now());
  const all = listOf(business, 'sales').filter(({ dayKey }) => dayKey === today);
  // A sale in any other status drops out here, and with it its lines and the payments tied to it.
  const standing = all.filter(({ status }) => status === 'finalized');
  const sales = standing.filter(({ saleType }) => saleType !== 'return');
  const returns = standing.filter(({ saleType }) => saleType === 'return');
  const ids = new Set(standing.map(({ id }) => id));
  // A payment without a sale, such as one against a balance, counts by its day alone. One with a
  // sale counts only if that sale is among today's finalized ones.
  const paid = (kind: PaymentKind) =>
    sum(
      listOf(business, 'payments')
        .filter((payment) => payment.kind === kind && payment.dayKey === today)
        .filter(({ saleId }) => saleId === null || ids.has(saleId))
        .map(({ amount }) => amount),
    );
  const costOf = (rows: typeof sales) => {
    const own = new Set(rows.map(({ id }) => id));
    const lines = listOf(business, 'saleLines').filter(({ saleId }) => own.has(saleId));
    return sum(lines.map(({ costTotal }) => costTotal));
  };
  // New debt is worked out from this and not read from a row: 1 980 000 sold with nothing paid at
  // once is 1 980 000 of debt. Returns do not lower it.
  const sold = sum(sales.map(({ total }) => total));
  // Expenses are added without regard to their day, so spent is the day's figure only while the
  // business holds no others.
  return {
    sold,
    takenBack: sum(returns.map(({ total }) => total)),
    costOfSold: costOf(sales) - costOf(returns),
    paidAtOnce: paid('sale-time'),
    newDebt: sold - paid('sale-time'),
    debtPaid: paid('settlement'),
    advancesPaidOut: paid('credit-payout'),
    spent: sum(listOf(business, 'expenses').map(({ amount }) => amount)),
  };
}

/** So that this month has something to be compared with. */
export function sellLastMonth(business: Business, total: number): void {
  // A sale with no debt left serves as the model, and its payment with it: fields not replaced
  // below are taken over as they are.
  const [sale] = listOf(business, 'sales').filter(({ debtRemaining }) => debtRemaining === 0);
  const payment = listOf(business, 'payments').find(({ saleId }) => saleId === sale?.id);
  const month = monthRangeOfDayKey(toDayKey(Date.now()));
  // Noon on the first day of this month, less five days: from 1 May that is 26 April. So it falls
  // in the month before, whatever the length of that month.
  const at = Number(new Date(`${month.startDayKey}T12:00:00+05:00`)) - 5 * 86_400_000;
  const past = { id: generateUuid(), dayKey: toDayKey(at), createdAt: at };
  const amounts = { total, subtotal: total, paidTotal: total };
  // The later spreads win over the copied fields. Total and paid are made equal, which agrees with
  // the copied debt of zero. No sale lines are written, so no cost comes with it.
  writeRow(business, 'sales', { ...sale, ...past, ...amounts, updatedAt: at, finalizedAt: at }, at);
  // The payment's own id has to come after the spread, which carries the sale's id; saleId then
  // ties the two together.
  writeRow(
    business,
    'payments',
    { ...payment, ...past, id: generateUuid(), saleId: past.id, amount: total },
    at,
  );
}
