import { setVariantActive } from '../../../inventory/variant-settings';
import { useToast } from '../../../ui/toasts';
import { useInstantMap } from '../../../ui/use-instant-map';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';

/** The screen is read again; until then a second tap means the first. */
const rowChangesWithinMs = 2_000;

/** Brings variants back into the catalogue that were hidden from it. */
export function useVariantRestoring() {
  const t = useText(translateProductDetailText);
  const toast = useToast();
  const running = useInstantMap<true>();

  async function restore(variantId: string) {
    if (running.now().has(variantId)) return;
    running.set(variantId, true);
    try {
      await setVariantActive(variantId, true);
      setTimeout(() => running.set(variantId, null), rowChangesWithinMs);
    } catch {
      running.set(variantId, null);
      toast.error(t('mobileProductDetail.variants.restoreFailure'));
    }
  }

  return { restoringIds: running.entries, restore: (variantId: string) => void restore(variantId) };
}
