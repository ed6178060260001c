import { reportDays } from '../accounting/report/kept-report-days';
import { movementDays } from '../accounting/report/movement-days';
import { openSales } from '../accounting/report/open-sales';
import { soldGoods } from '../accounting/report/sold-goods';
import { describedProducts, variantSizes } from '../catalog/attributes/described-products';
import { customerFigures } from '../customers/balances/customer-figures';
import { toDayKey } from '../domain/format/days';
import { keepPhoneFree } from '../platform/idle';
import { currentGoods } from '../store/current-goods';
import { type KeptCount, sourceOf } from '../store/kept-counts';
import { packAnew } from '../store/kept-states';
import { lastSales } from '../store/last-sales';
import { lotStocks } from '../store/lot-stocks';
import type { Identified } from '../store/row-journal';
import { recentlySoldSums, soldSums } from '../store/sold-sums';
import { stockSums } from '../store/stock-sums';

const work = <Figure extends Identified>(count: KeptCount<Figure>) =>
  [count.name, () => packAnew(sourceOf(count))] as const;

const workByName: ReadonlyMap<string, () => Promise<void>> = new Map([
  work(currentGoods),
  work(describedProducts),
  work(variantSizes),
  work(stockSums),
  work(lotStocks),
  work(soldSums),
  work(recentlySoldSums(toDayKey(Date.now()))),
  work(lastSales),
  work(customerFigures(false)),
  work(customerFigures(true)),
  work(openSales),
  work(reportDays),
  work(movementDays),
  work(soldGoods),
]);

/** Null when somebody saves or opens a screen: the phone is his for a moment. */
self.onmessage = async ({ data: name }: MessageEvent<string | null>) => {
  if (name === null) return keepPhoneFree();
  const isPacked = await workByName
    .get(name)?.()
    .then(
      () => true,
      () => false,
    );
  self.postMessage(isPacked === true);
};
self.postMessage('begun');
