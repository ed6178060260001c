import { subtractSafeIntegers } from '../../domain/format/integers';
import { computeLineTotal, computeUnitDiscount, multiplyMoneyAmount } from '../../domain/format/money';
import { buildCustomerSearchText } from '../../domain/records/customer-search-text';
import { type Customer, customerSchema } from '../../domain/records/customers';
import { buildVariantKey, buildVariantSearchText } from '../../domain/records/names';
import { type ProductVariant, productVariantSchema } from '../../domain/records/products';
import { type SaleLine, saleLineSchema } from '../../domain/records/sales';

type DemoVariantFields = Pick<
  ProductVariant,
  | 'id'
  | 'productId'
  | 'color'
  | 'sizeRangeText'
  | 'defaultUnitCost'
  | 'defaultWholesalePrice'
  | 'defaultRetailPrice'
  | 'createdAt'
> & { productName: string };

export function buildDemoVariant({ productName, ...fields }: DemoVariantFields): ProductVariant {
  return productVariantSchema.parse({
    ...fields,
    searchText: buildVariantSearchText(productName, fields.color, fields.sizeRangeText),
    variantKey: buildVariantKey(fields.color),
    isActive: true,
    updatedAt: fields.createdAt,
  });
}

type DemoSaleLineFields = Pick<
  SaleLine,
  'id' | 'saleId' | 'variantId' | 'itemLabel' | 'quantity' | 'baseUnitPrice' | 'finalUnitPrice'
> & { unitCost: number };

export function buildDemoSaleLine({ unitCost, ...fields }: DemoSaleLineFields): SaleLine {
  const lineTotal = computeLineTotal(fields.quantity, fields.finalUnitPrice);
  const costTotal = multiplyMoneyAmount(unitCost, fields.quantity);
  return saleLineSchema.parse({
    ...fields,
    unitDiscount: computeUnitDiscount(fields.baseUnitPrice, fields.finalUnitPrice),
    lineTotal,
    costTotal,
    profitTotal: subtractSafeIntegers(lineTotal, costTotal, 'Прибыль строки продажи'),
  });
}

export function buildDemoCustomer(
  fields: Pick<Customer, 'id' | 'name' | 'shopName' | 'phone' | 'createdAt'>,
): Customer {
  return customerSchema.parse({
    ...fields,
    searchText: buildCustomerSearchText(fields),
    updatedAt: fields.createdAt,
  });
}
