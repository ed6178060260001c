// A thread of its own, in which large tables are counted while the screen goes on.
import { reportDays } from '../accounting/report/kept-report-days';
import { movementDays } from '../accounting/report/movement-days';
import { openSales } from '../accounting/report/open-sales';
import { soldGoods } from '../accounting/report/sold-goods';
import { describedProducts, variantSizes } from '../catalog/attributes/described-products';
import { customerFigures } from '../customers/balances/customer-figures';
import { toDayKey } from '../domain/format/days';
import { keepPhoneFree } from '../platform/idle';
import { currentGoods } from '../store/figures/current-goods';
import { lookUpFigures } from '../store/figures/figures-of-goods';
import { type KeptCount, sourceOf } from '../store/figures/kept-counts';
import { lastSales } from '../store/figures/last-sales';
import { lotStocks } from '../store/figures/lot-stocks';
import { recentlySoldSums, soldSums } from '../store/figures/sold-sums';
import { stockSums } from '../store/figures/stock-sums';
import { packAnew, type VariantsRequest } from '../store/kept-states';
import type { Identified } from '../store/row-journal';

/** Without variants the whole count is packed anew. */
export interface CountingRequest {
  name: string;
  variants?: VariantsRequest;
}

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

const lookUpByName = new Map<string, (variants: VariantsRequest) => Promise<unknown>>([
  [stockSums.name, (variants) => lookUpFigures(stockSums, variants)],
  [soldSums.name, (variants) => lookUpFigures(soldSums, variants)],
]);

/** Null when somebody saves or opens a screen: the phone is his for a moment. */
self.onmessage = async ({ data: request }: MessageEvent<CountingRequest | null>) => {
  if (request === null) return keepPhoneFree();
  const { name, variants } = request;
  const answer = variants
    ? lookUpByName.get(name)?.(variants)
    : workByName
        .get(name)?.()
        .then(() => true);
  self.postMessage((await answer?.catch(() => null)) ?? null);
};
self.postMessage('begun');
