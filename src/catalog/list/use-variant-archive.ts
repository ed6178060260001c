import { useState } from 'react';
import type { StockAlertRow } from '../../accounting/report/stock-alerts';
import { archiveSoldOutVariant, setVariantActive } from '../../inventory/variant-settings';
import { useToast } from '../../ui/toasts';
import { type InstantMap, useInstantMap } from '../../ui/use-instant-map';
import { useText } from '../../ui/use-text';
import { translateProductsText } from './product-list-texts';

type ArchivedVariant = Pick<StockAlertRow, 'variantId' | 'productLabel' | 'variantLabel'>;

export interface VariantArchive {
  runningIds: InstantMap<true>['entries'];
  hasFailed: boolean;
  forgetFailure: () => void;
  put: (variant: ArchivedVariant) => Promise<void>;
}

export const archivedLabel = ({ productLabel, variantLabel }: Omit<ArchivedVariant, 'variantId'>) =>
  [productLabel, variantLabel].filter(Boolean).join(' ');

/** The list is read again; until then a second tap means the first. */
const rowGoesWithinMs = 2_000;

/** Takes what is sold out from the catalogue, and brings it back when that was a mistake. */
export function useVariantArchive(): VariantArchive {
  const text = useText(translateProductsText);
  const toast = useToast();
  const running = useInstantMap<true>();
  const [hasFailed, setFailed] = useState(false);

  async function put(variant: ArchivedVariant) {
    const { variantId } = variant;
    if (running.now().has(variantId)) return;
    running.set(variantId, true);
    setFailed(false);
    try {
      await archiveSoldOutVariant(variantId);
      toast.success(text('mobileProducts.screen.archived', { product: archivedLabel(variant) }), {
        action: { label: text('mobileProducts.screen.restore'), onClick: () => restore(variantId) },
      });
      setTimeout(() => running.set(variantId, null), rowGoesWithinMs);
    } catch {
      running.set(variantId, null);
      setFailed(true);
    }
  }

  function restore(variantId: string) {
    running.set(variantId, null);
    setVariantActive(variantId, true).catch(() => toast.error(text('mobileProducts.screen.restoreFailed')));
  }

  return { runningIds: running.entries, hasFailed, forgetFailure: () => setFailed(false), put };
}
