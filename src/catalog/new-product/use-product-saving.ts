import { useState } from 'react';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { triggerErrorHaptic, triggerSuccessHaptic } from '../../ui/haptics';
import { useLocale } from '../../ui/LocaleProvider';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { translateNewProductText } from './new-product-texts';
import { hasStock, type ProductToCreate, saveTypedProduct } from './save-typed-product';

interface SaveRequest<Typed extends ProductToCreate> {
  products: readonly Typed[];
  /** Words what fails without words of its own. */
  failureKey: 'addFailed' | 'bulkFailed';
  onSaved: (productId: string, product: Typed) => void;
  onAllSaved?: () => void;
}

export interface ProductSaving {
  isSaving: boolean;
  /** Stands over the buttons. */
  error: string | null;
  forgetError: () => void;
  refuse: (text: string) => void;
  /** One after another; the second of two quick taps saves nothing twice. */
  save: <Typed extends ProductToCreate>(request: SaveRequest<Typed>) => void;
}

export function useProductSaving(onConfirmCurrentStore: () => Promise<void>): ProductSaving {
  const { locale } = useLocale();
  const t = useText(translateNewProductText);
  const [error, setError] = useState<string | null>(null);
  const { isRunning, run } = useSingleRun();

  function refuse(text: string) {
    void triggerErrorHaptic();
    setError(text);
  }

  async function saveInTurn<Typed extends ProductToCreate>(request: SaveRequest<Typed>) {
    setError(null);
    try {
      if (request.products.some(hasStock)) await onConfirmCurrentStore();
      for (const product of request.products) request.onSaved(await saveTypedProduct(product), product);
    } catch (failure) {
      const fallback = t(`mobileProducts.create.error.${request.failureKey}`);
      return refuse(localizedValidationMessage(failure, locale, fallback));
    }
    void triggerSuccessHaptic();
    request.onAllSaved?.();
  }

  return {
    isSaving: isRunning,
    error,
    forgetError: () => setError(null),
    refuse,
    save: (request) => void run(() => saveInTurn(request)),
  };
}
