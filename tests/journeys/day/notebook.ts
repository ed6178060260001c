// What the shop's figures must be: added up by hand from what was entered.
export const classic = '2512 Классик';
export const linen = '2345 Лён';
export const kids = 'Kids Soft';
export const [newcomer, debtor, regular] = ['Демо-клиент 1', 'Демо-клиент 2', 'Демо-клиент 3'] as const;
export const [china, bishkek] = ['Демо-поставщик 1', 'Демо-поставщик 2'] as const;

export interface Goods {
  shop: number;
  warehouse: number;
  cost: number;
}

export interface Notebook {
  goods: Record<string, Goods>;
  /** What each owes; his advance is written with a minus. */
  customers: Record<typeof newcomer | typeof debtor | typeof regular, number>;
  /** What each is owed, in his own money. */
  suppliers: Record<typeof china | typeof bishkek, number>;
  day: {
    sold: number;
    takenBack: number;
    /** Without what came back. */
    costOfSold: number;
    paidAtOnce: number;
    newDebt: number;
    debtPaid: number;
    advancesPaidOut: number;
    spent: number;
  };
}

/** As the day begins: two sales have been made already, one of them with a debt. */
export const newNotebook = (): Notebook => ({
  goods: {
    [classic]: { shop: 6, warehouse: 10, cost: 165_000 },
    [linen]: { shop: 6, warehouse: 0, cost: 120_000 },
    [kids]: { shop: 4, warehouse: 0, cost: 75_000 },
  },
  customers: { [newcomer]: 0, [debtor]: 600_000, [regular]: 0 },
  suppliers: { [china]: 2_106.5, [bishkek]: 0 },
  day: {
    sold: 2_000_000,
    takenBack: 0,
    costOfSold: 4 * 165_000 + 2 * 120_000 + 75_000,
    paidAtOnce: 1_400_000,
    newDebt: 600_000,
    debtPaid: 0,
    advancesPaidOut: 0,
    spent: 0,
  },
});

interface NotedSale {
  goods: string;
  /** Below zero for what did not leave the shop after all. */
  pieces: number;
  price: number;
  /** Who pays later; everybody else has paid at once. */
  debtor?: keyof Notebook['customers'];
}

export function noteSale({ goods, customers, day }: Notebook, sale: NotedSale): void {
  const total = sale.pieces * sale.price;
  const sold = goods[sale.goods];
  if (sold) {
    sold.shop -= sale.pieces;
    day.costOfSold += sale.pieces * sold.cost;
  }
  day.sold += total;
  if (sale.debtor) {
    customers[sale.debtor] += total;
    day.newDebt += total;
  } else {
    day.paidAtOnce += total;
  }
}

/** One piece, for which the customer has an advance now. */
export function noteReturn(
  { goods, customers, day }: Notebook,
  name: string,
  price: number,
  customer: keyof Notebook['customers'],
): void {
  const back = goods[name];
  if (back) {
    back.shop += 1;
    day.costOfSold -= back.cost;
  }
  day.takenBack += price;
  customers[customer] -= price;
}
