import { useLocale } from '../../ui/LocaleProvider';
import {
  addPendingColor,
  blankNewProductForm,
  findNewProductProblem,
  isStockEntered,
  type NewProductColor,
  type NewProductForm,
  productToCreate,
} from './single-product';
import { placeFirstPieces, type StockEntryPlaces, shownStockEntryLocation } from './stock-entry-location';
import type { ProductSaving } from './use-product-saving';
import type { UnsavedProducts } from './use-unsaved-products';

export interface SingleProduct {
  form: NewProductForm;
  change: (changes: Partial<NewProductForm>) => void;
  addColor: () => void;
  changeColor: (id: string, quantity: string) => void;
  removeColor: (id: string) => void;
  discard: () => void;
  /** Answers with the name of the field that is in the way, if one is. */
  save: () => string | null;
}

interface SingleProductHost {
  unsaved: UnsavedProducts;
  saving: ProductSaving;
  places: StockEntryPlaces;
  onSaved: (productId: string) => void;
}

/** Those behind the other choice count too: they come back with it. */
const hasPieces = (form: NewProductForm) =>
  (['total', 'by-color'] as const).some((colorStockMode) => isStockEntered({ ...form, colorStockMode }));

export function useSingleProduct({ unsaved, saving, places, onSaved }: SingleProductHost): SingleProduct {
  const { locale } = useLocale();
  const form = unsaved.form.single;

  const update = (next: (form: NewProductForm) => NewProductForm) =>
    unsaved.change(({ single }) => ({
      single: next(placeFirstPieces(single, hasPieces(single), places)),
    }));
  const updateColors = (next: (colors: NewProductColor[]) => NewProductColor[]) =>
    update((current) => ({ ...current, colors: next(current.colors) }));
  const startAnew = () =>
    update(() => blankNewProductForm(shownStockEntryLocation(places.storeLocationId, places)));

  function save(): string | null {
    // A colour that waits in its field belongs to the product, whether or not it was added with its button.
    const completed = addPendingColor(form);
    update(() => completed);
    const problem = findNewProductProblem(completed, places, locale);
    if (problem) {
      saving.refuse(problem.text);
      return problem.field;
    }
    saving.save({
      products: [productToCreate(completed, places)],
      failureKey: 'addFailed',
      onSaved(productId) {
        startAnew();
        onSaved(productId);
      },
    });
    return null;
  }

  return {
    form,
    change: (changes) => update((current) => ({ ...current, ...changes })),
    addColor: () => update(addPendingColor),
    changeColor: (id, quantity) =>
      updateColors((colors) => colors.map((color) => (color.id === id ? { ...color, quantity } : color))),
    removeColor: (id) => updateColors((colors) => colors.filter((color) => color.id !== id)),
    discard: startAnew,
    save,
  };
}
