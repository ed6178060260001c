import type { Measured, StepOptions } from './app-steps';
import { measureList } from './list-steps';

const productList = {
  name: "the products' list",
  path: '/products',
  searchField: '#product-catalog-search',
  queries: ['п', 'паль', 'ру', 'жил', ''],
} as const;

export const measureCatalog = (options: StepOptions): Promise<Measured[]> =>
  measureList(productList, options);
