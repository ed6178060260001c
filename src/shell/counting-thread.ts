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
import { type CountOfGoods, type KeptCount, sourceOf } from '../store/figures/kept-counts';
import { lastSales } from '../store/figures/last-sales';
import { lotStocks } from '../store/figures/lot-stocks';
import { recentlySoldSums, soldSums } from '../store/figures/sold-sums';
import { stockSums } from '../store/figures/stock-sums';
import type { Sum } from '../store/figures/sums';
import { packAnew, type VariantsRequest } from '../store/kept-states';
import type { Identified } from '../store/row-journal';

/** Without variants the whole count is packed anew. */
export interface CountingRequest {
  name: string;
  variants?: VariantsRequest;
}

type Work = (variants?: VariantsRequest) => Promise<unknown>;

const pack = <Figure extends Identified>(count: KeptCount<Figure>) =>
  packAnew(sourceOf(count)).then(() => true);

const work = <Figure extends Identified>(
  count: KeptCount<Figure> & { countOfVariants?: never },
): [string, Work] => [count.name, () => pack(count)];

const workOnGoods = <Figure extends Sum>(count: CountOfGoods<Figure>): [string, Work] => [
  count.name,
  (variants) => (variants ? lookUpFigures(count, variants) : pack(count)),
];

const workByName: ReadonlyMap<string, Work> = new Map([
  work(currentGoods),
  work(describedProducts),
  work(variantSizes),
  workOnGoods(stockSums),
  work(lotStocks),
  workOnGoods(soldSums),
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
self.onmessage = async ({ data: request }: MessageEvent<CountingRequest | null>) => {
  if (request === null) return keepPhoneFree();
  const answer = workByName.get(request.name)?.(request.variants);
  self.postMessage((await answer?.catch(() => null)) ?? null);
};
self.postMessage('begun');
