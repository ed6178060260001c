import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import {
  closeShop,
  fillDraft,
  firstCustomerId,
  openShop,
  readShop,
  shopVariant,
  startingStock,
} from '../../accounting/accounting-fixtures';
import {
  addVariantToSaleDraft,
  createSaleDraft,
  updateSaleDraftDetails,
} from '../../accounting/drafts/draft-store';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { stockBalanceByVariant } from '../../store/stock-balances';
import { loadLocalProductVariants } from '../../store/table-readers';
import { mergeProducts } from './merge-products';
import type { ColorStockMode } from './product-records';
import { createProduct, createProductWithInitialStock } from './save-product';
import { loadEditableProduct } from './stored-product';

const productInput = {
  modelName: 'Куртка 2',
  category: null,
  colors: [],
  sizeRangeText: null,
  piecesPerPack: null,
  notes: null,
  defaultUnitCost: 55,
  defaultWholesalePrice: 100,
  defaultRetailPrice: 130,
};

afterEach(closeShop);

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openShop(mode));

  const variantOf = async (productId: string) =>
    (await loadLocalProductVariants()).find((variant) => variant.productId === productId)?.id ?? '';
  const load = async (productId: string) => loadEditableProduct(productId, await loadOverlayPendingChanges());

  test('the card with stock remains, gets the other’s pieces, and sells what lay in an open cart', async () => {
    const { productId } = await createProductWithInitialStock({
      productInput,
      stockMode: 'total',
      locationId: null,
      quantities: [{ color: null, quantity: 5 }],
    });
    const variantId = await variantOf(productId);
    const draftId = await createSaleDraft();
    await addVariantToSaleDraft({ draftId, variantId, quantity: 3 });
    await updateSaleDraftDetails({ draftId, customerId: firstCustomerId });

    expect(await mergeProducts(shopVariant.productId, productId)).toBe(shopVariant.productId);
    await expect(load(productId)).rejects.toThrow('Объединённый товар нельзя изменять напрямую.');
    const sentTables = (await loadOverlayPendingChanges()).map(({ table }) => table);
    expect(sentTables).not.toContain('saleDrafts');
    await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
    const { saleLines, stockMovements } = await readShop();
    expect(saleLines).toMatchObject([{ variantId: shopVariant.id, itemLabel: 'Куртка', quantity: 3 }]);
    expect(Object.fromEntries(stockBalanceByVariant(stockMovements))).toEqual({
      [shopVariant.id]: startingStock + 5 - 3,
      [variantId]: 0,
    });
  });

  test('an empty duplicate disappears into the main product, which keeps its stock and prices', async () => {
    const duplicateId = await createProduct({
      ...productInput,
      defaultUnitCost: 0,
      defaultWholesalePrice: 0,
    });
    expect(await mergeProducts(duplicateId, shopVariant.productId)).toBe(shopVariant.productId);
    const { defaultUnitCost, defaultWholesalePrice } = shopVariant;
    expect((await load(shopVariant.productId)).variants).toMatchObject([
      { id: shopVariant.id, defaultUnitCost, defaultWholesalePrice, defaultRetailPrice: 130 },
    ]);
  });

  test('nothing is merged with itself or with what is not there', async () => {
    const { productId } = shopVariant;
    await expect(mergeProducts(productId, productId)).rejects.toThrow('Нужно выбрать другой основной товар');
    await expect(mergeProducts(productId, firstCustomerId)).rejects.toThrow(
      'Один из товаров для слияния не найден.',
    );
  });

  async function jacketsOf(colors: string[], quantity: number, stockMode: ColorStockMode = 'by-color') {
    const { productId } = await createProductWithInitialStock({
      productInput: { ...productInput, modelName: `Куртка ${colors}`, colors },
      stockMode,
      locationId: null,
      quantities: [{ color: stockMode === 'total' ? null : (colors[0] ?? null), quantity }],
    });
    return productId;
  }

  test.each(['by-color', 'total'] as const)('black pieces counted %s never become white', async (mode) => {
    const black = await jacketsOf(['Чёрный'], 10, mode);
    const white = await jacketsOf(['Белый'], 7);
    await expect(mergeProducts(black, white)).rejects.toThrow('Нельзя объединить разные цвета');
    await expect(mergeProducts(white, black)).rejects.toThrow('Нельзя объединить разные цвета');
    expect(await mergeProducts(black, await jacketsOf(['черный'], 3))).toBe(black);
  });

  test('a card that counts several colours together takes in another one, and remains', async () => {
    const black = await jacketsOf(['Чёрный'], 10);
    const colorful = await jacketsOf(['Синий', 'Белый'], 5, 'total');
    expect(await mergeProducts(black, colorful)).toBe(colorful);
    const { product, variants } = await load(colorful);
    expect(product.colors).toEqual(['Синий', 'Белый', 'Чёрный']);
    expect(variants).toMatchObject([{ color: null }]);
    const onHand = stockBalanceByVariant((await readShop()).stockMovements);
    expect(onHand.get(variants[0]?.id ?? '')).toBe(10 + 5);
  });

  test('goods that are kept by colour can’t be merged, and both languages say so', async () => {
    const colorful = await jacketsOf(['Белый', 'Хаки'], 10);
    const black = await jacketsOf(['Чёрный'], 3);
    await mergeProducts(await createProduct(productInput), black);
    const refusal = await mergeProducts(colorful, black).catch((error: unknown) => error);
    const words = (['ru', 'uz-Latn'] as const).map((locale) =>
      localizedValidationMessage(refusal, locale, ''),
    );
    expect(words).toEqual([
      'Товар «Куртка Белый,Хаки» нельзя слить автоматически: у него несколько позиций.',
      '«Куртка Белый,Хаки» tovarini birlashtirib boʻlmaydi: uning bir nechta varianti bor.',
    ]);
  });
});

test('a correction keeps the goods of its sale, which come back as what they were', async () => {
  await openShop('demo');
  const draftId = await fillDraft();
  await posDatabase.saleDrafts.update(draftId, { correctionSourceSaleId: firstCustomerId });
  const { productId } = await createProductWithInitialStock({
    productInput,
    stockMode: 'total',
    locationId: null,
    quantities: [{ color: null, quantity: 5 }],
  });
  expect(await mergeProducts(productId, shopVariant.productId)).toBe(productId);
  expect((await posDatabase.saleDrafts.get(draftId))?.lines).toMatchObject([{ variantId: shopVariant.id }]);
});
