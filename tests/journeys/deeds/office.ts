import { mergeProducts } from '../../../src/catalog/editing/merge-products';
import { productInputOf } from '../../../src/catalog/editing/product-input';
import { saveProductTags, setTagOptionHidden } from '../../../src/catalog/editing/product-tags';
import { deleteProduct } from '../../../src/catalog/editing/remove-product';
import {
  createProduct,
  createProductWithColorVariants,
  createProductWithInitialStock,
  updateProduct,
} from '../../../src/catalog/editing/save-product';
import {
  createExpense,
  createExpenseCategory,
  deactivateExpenseCategory,
  deleteExpense,
  renameExpenseCategory,
} from '../../../src/daybook/expenses/expense-mutators';
import { groupBy } from '../../../src/domain/collections';
import { setVariantActive, setVariantUnitCost } from '../../../src/inventory/variant-settings';
import { updateSeasonSellingMonths } from '../../../src/office/settings/season-months';
import {
  loadLocalActiveExpenses,
  loadLocalExpenseCategories,
  loadLocalProducts,
  loadLocalProductVariants,
} from '../../../src/store/table-readers';
import { anyVariant, type DeedTable } from './deed';
import { anyPlace } from './places';

/** Goods, expenses and settings. */
export const officeDeeds: DeedTable = {
  addProduct: [
    2,
    async (random, note) => {
      const input = productInput(note);
      await (random.chance(0.5) ? createProduct(input) : createProductWithColorVariants(input));
      return note;
    },
  ],
  addProductOnShelf: [
    2,
    async (random, note) => {
      const quantities = [{ color: null, quantity: 1 + random.upTo(30) }];
      const place = { stockMode: 'total', locationId: await anyPlace(random) } as const;
      await createProductWithInitialStock({ productInput: productInput(note), quantities, ...place });
      return note;
    },
  ],
  editProduct: [
    2,
    async (random, note) => {
      const product = random.pick(await loadLocalProducts());
      if (!product) return;
      const variants = (await loadLocalProductVariants()).filter(({ productId }) => productId === product.id);
      const opened = productInputOf(product, variants);
      await updateProduct(product.id, { ...opened, notes: note, opened });
    },
  ],
  tagProduct: [
    2,
    async (random) => {
      const tags = [random.pick(['new', 'cotton', 'soft']) ?? ''];
      const productId = random.pick(await loadLocalProducts())?.id ?? '';
      await saveProductTags(productId, { seasons: ['winter'], garmentType: null, sizeRuns: [], tags });
    },
  ],
  mergeProducts: [
    2,
    async (random) => {
      const variantsOf = groupBy(await loadLocalProductVariants(), ({ productId }) => productId);
      const products = (await loadLocalProducts()).filter(
        ({ id, mergedIntoProductId }) => !mergedIntoProductId && variantsOf.get(id)?.length === 1,
      );
      await mergeProducts(random.pick(products)?.id ?? '', random.pick(products)?.id ?? '');
    },
  ],
  deleteProduct: [
    1,
    async (random, note) => {
      const isOwnMistake = random.chance(0.7);
      const productId = isOwnMistake
        ? await createProduct(productInput(note))
        : random.pick(await loadLocalProducts())?.id;
      await deleteProduct(productId ?? '');
    },
  ],
  setCost: [2, async (random) => setVariantUnitCost(await anyVariant(random), 1_000 * (1 + random.upTo(50)))],
  hideVariant: [
    1,
    async (random) => {
      const variant = random.pick(await loadLocalProductVariants());
      await setVariantActive(variant?.id ?? '', !variant?.isActive);
    },
  ],
  hideTag: [
    1,
    async (random) => {
      const value = random.pick(['oversize', 'slim']) ?? '';
      await setTagOptionHidden({ group: 'cut', value, hidden: random.chance(0.5) });
    },
  ],
  setSeasons: [
    1,
    async (random) =>
      updateSeasonSellingMonths(() => ({ winter: [1 + random.upTo(12)], demi: [3, 4], summer: [] })),
  ],
  spend: [
    2,
    async (random, note) => {
      const category = random.pick(await loadLocalExpenseCategories());
      const label = { categoryId: category?.id ?? null, categoryLabel: category?.label ?? 'Чай' };
      await createExpense({ ...label, amount: 1_000 * (1 + random.upTo(90)), note });
      return note;
    },
  ],
  dropExpense: [1, async (random) => deleteExpense(random.pick(await loadLocalActiveExpenses())?.id ?? '')],
  sortExpenses: [
    2,
    async (random, note) => {
      const category = random.pick(await loadLocalExpenseCategories());
      if (!category || random.chance(0.4)) await createExpenseCategory(note);
      else if (random.chance(0.7)) await renameExpenseCategory(category, note);
      else await deactivateExpenseCategory(category);
    },
  ],
};

function productInput(modelName: string) {
  return {
    modelName,
    category: null,
    colors: [],
    sizeRangeText: null,
    piecesPerPack: 10,
    notes: null,
    defaultUnitCost: 20_000,
    defaultWholesalePrice: 30_000,
    defaultRetailPrice: 40_000,
  };
}
