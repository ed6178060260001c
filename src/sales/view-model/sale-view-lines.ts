import { isReturnSaleType, pickDraftLineFields } from '../../accounting/drafts/draft-rules';
import { findSaleCostIssues } from '../../accounting/finalize/sale-cost-issues';
import { groupVariantsByProduct, variantDifference, variantHasColor } from '../../catalog/variant-labels';
import { variantStockText } from '../../catalog/variant-picker-labels';
import { addToSum } from '../../domain/collections';
import { sumSafeIntegers } from '../../domain/format/integers';
import type { MoneyConfig } from '../../domain/format/money';
import { formatMoneyAmount } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import {
  formatCategoryLabel,
  formatProductLabel,
  formatVariantLabel,
  readVariantSizeText,
} from '../../domain/records/names';
import type { ProductVariant } from '../../domain/records/products';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { computeStoreAndWarehouseStock } from '../../inventory/stock-figures';
import { translateSalesText } from '../texts/sales-texts';
import { costIssueReasonText } from './labels';
import type { DraftCatalogData } from './sale-page-records';
import type { CorrectionSummary, SaleViewLine } from './view-model-types';

export interface SaleLinesContext {
  catalogData: DraftCatalogData;
  /** Saving it first puts back what the replaced sale took. */
  correction: Pick<CorrectionSummary, 'restoredQuantityByVariant'> | null;
  deferCostResolutionToServer: boolean;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
}

export function buildSaleViewLines(
  draft: SaleDraft,
  { catalogData, correction, deferCostResolutionToServer, locale, moneyConfig }: SaleLinesContext,
): SaleViewLine[] {
  const { products, variants, stockLots } = catalogData;
  const productsById = new Map(products.map((product) => [product.id, product]));
  const variantsById = new Map(variants.map((variant) => [variant.id, variant]));
  const variantsByProduct = groupVariantsByProduct(variants);
  const stock = computeStoreAndWarehouseStock(catalogData);
  const costIssues = deferCostResolutionToServer
    ? []
    : findSaleCostIssues({
        saleType: draft.saleType,
        lines: draft.lines,
        variants,
        stockLots,
        stockMovements: stock.scopedMovements,
        storeLocationId: stock.storeLocationId ?? '',
      });
  const issuesByLine = new Map(
    costIssues
      // Which old lot a correction reaches is only known once its sale has put back what it took.
      .filter(({ reason }) => correction === null || reason !== 'legacy-zero-cost-lots')
      .map((issue) => [issue.lineId, issue]),
  );
  const requestedByVariant = new Map<string, number>();
  for (const { variantId, quantity } of draft.lines) {
    addToSum(requestedByVariant, variantId, quantity, 'Draft requested variant quantity');
  }
  const amount = (value: number) => formatMoneyAmount(value, locale, moneyConfig);

  return draft.lines.map((line) => {
    const variant = variantsById.get(line.variantId);
    const product = variant && productsById.get(variant.productId);
    const stockVariants = variant ? variantsSharingStock(variant, variantsByProduct) : [];
    const stockOf = (byVariant: ReadonlyMap<string, number>, label: string) =>
      sumSafeIntegers(
        stockVariants.map(({ id }) => byVariant.get(id) ?? 0),
        label,
      );
    const storeOnHand = stockOf(stock.storeStockByVariant, 'Draft store stock quantity');
    const warehouseOnHand = stockOf(stock.warehouseStockByVariant, 'Draft warehouse stock quantity');
    const restored = correction
      ? stockOf(correction.restoredQuantityByVariant, 'Correction restored stock quantity')
      : 0;
    const requested = requestedByVariant.get(line.variantId) ?? 0;
    const isShort = !isReturnSaleType(draft.saleType) && requested > storeOnHand + restored;
    const issue = issuesByLine.get(line.id);
    return {
      ...pickDraftLineFields(line),
      productId: product?.id ?? null,
      productLabel: product ? formatProductLabel(product.modelName) : line.itemLabel,
      categoryLabel: formatCategoryLabel(product?.category),
      variantLabel:
        line.colorNote ||
        (variant && formatVariantLabel(variant.color, readVariantSizeText(variant))) ||
        null,
      piecesPerPack: variant?.piecesPerPack ?? null,
      storeOnHand,
      warehouseOnHand,
      defaultUnitCost: variant?.defaultUnitCost ?? null,
      quantityLabel: formatCount(line.quantity, locale, pieceUnitForms),
      finalUnitPriceLabel: amount(line.finalUnitPrice),
      lineTotalLabel: amount(line.lineTotal),
      unitCostLabel: amount(variant?.defaultUnitCost ?? 0),
      storeOnHandLabel: variantStockText(locale, 'store', storeOnHand),
      warehouseOnHandLabel: variantStockText(locale, 'warehouse', warehouseOnHand),
      costIssueLabel: issue ? costIssueReasonText(issue.reason, locale) : null,
      costIssueReason: issue?.reason ?? null,
      isCostFixable: issue?.isOwnerFixable ?? false,
      stockWarningLabel: isShort ? stockWarningText(warehouseOnHand, locale) : null,
    };
  });
}

/** Goods that are told apart neither by colour nor by size are one heap, whichever variant they were booked to. */
function variantsSharingStock(
  variant: ProductVariant,
  variantsByProduct: ReadonlyMap<string, readonly ProductVariant[]>,
): readonly ProductVariant[] {
  const siblings = variantsByProduct.get(variant.productId) ?? [variant];
  const areApart = variantDifference(siblings.filter(({ isActive }) => isActive)) !== null;
  return areApart || variantHasColor(variant) ? [variant] : siblings;
}

function stockWarningText(warehouseOnHand: number, locale: UiLocale): string {
  const key = warehouseOnHand > 0 ? 'transferRequired' : 'insufficientStore';
  return translateSalesText(locale, `sales.new.line.stockWarning.${key}`);
}
