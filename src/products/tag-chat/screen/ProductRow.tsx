import type { Ref } from 'react';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import type { TaggingQueueEntry } from '../../../catalog/attributes/tagging-queue';
import { productColorList } from '../../../catalog/variant-labels';
import { formatNumber } from '../../../domain/format/numbers';
import { livingVariants } from '../../../domain/records/merged-goods';
import { formatColorsLabel } from '../../../domain/records/names';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';

/** Which product the talk is about; it stays in sight. */
export function ProductRow({
  ref,
  entry: { product, variants, onHand, recentSoldQuantity },
}: {
  ref: Ref<HTMLDivElement>;
  entry: TaggingQueueEntry;
}) {
  const { locale } = useLocale();
  const text = useText(translateProductAttributesText);
  const soldKey = recentSoldQuantity > 0 ? 'soldRecently' : 'notSoldRecently';
  const colors = formatColorsLabel(productColorList(product, livingVariants(variants)));
  return (
    <div
      ref={ref}
      className="sticky top-[calc(56px+env(safe-area-inset-top))] z-10 bg-surface px-4 py-2 [@media(min-height:37.5rem)]:top-[calc(56px+env(safe-area-inset-top)+var(--chat-header))]"
    >
      <div className="flex items-baseline justify-between gap-x-3">
        <h2 className="line-clamp-2 min-w-0 text-heading">{product.modelName}</h2>
        <span className="shrink-0 font-semibold">
          {text('mobileProductAttributes.card.stock', { count: formatNumber(onHand, locale) })}
        </span>
      </div>
      <p className="line-clamp-2 text-small text-ink-muted">
        {[product.category, colors, text(`mobileProductAttributes.card.${soldKey}`)]
          .filter(Boolean)
          .join(' · ')}
      </p>
    </div>
  );
}
