// What the product is made of and what it costs: looked up now and then, so it is folded away.
import type { ReactNode } from 'react';
import { formatCount } from '../../../domain/format/numbers';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { useCurrentCapabilities } from '../../../session/use-current-capabilities';
import { AmountRow } from '../../../ui/AmountRow';
import { Badge } from '../../../ui/Badge';
import { Disclosure } from '../../../ui/Disclosure';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import type { ProductDetail } from '../model/product-detail';
import { marginPercent, productColors } from '../model/product-traits';
import { Price } from './Price';

/**
 * What is unknown is said in words or with a dash, so these rows stay in place. Only the note
 * disappears when there is none, and the cost when the user may not see it.
 */
export function OverviewCard({ detail }: { detail: ProductDetail }) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  // Guards two places, the margin in the badge and the cost row. They belong together: a margin
  // next to the selling prices would let somebody work out roughly what the product cost.
  const { canViewCosts } = useCurrentCapabilities();
  const { summary } = detail;
  // The pack size is tested against null, so a 0 would be printed as a count. The three prices may
  // be null as well and go to Price, which writes a dash for that.
  const { sizeRangeText, piecesPerPack, defaultUnitCost, defaultWholesalePrice, defaultRetailPrice } =
    summary;
  // Null for two reasons: the user may not see costs, or marginPercent finds no margin. Either way
  // the badge is left out, while a margin of 0 still shows as 0%.
  const margin = canViewCosts ? marginPercent(summary) : null;
  // Each colour serves as the key of its badge, so this list has to hold every colour only once.
  const colors = productColors(summary);
  return (
    <Disclosure
      title={t('mobileProductDetail.overview.title')}
      badge={margin === null ? null : t('mobileProductDetail.overview.margin', { value: `${margin}%` })}
      headingLevel={2}
      padded
    >
      <Trait label={t('mobileProductDetail.overview.sizes')}>
        {sizeRangeText ?? t('mobileProductDetail.overview.notSpecifiedMany')}
      </Trait>
      <Trait label={t('mobileProductDetail.overview.pack')}>
        {piecesPerPack === null
          ? t('mobileProductDetail.overview.packNotSpecified')
          : formatCount(piecesPerPack, locale, pieceUnitForms)}
      </Trait>
      <Trait label={t('mobileProductDetail.overview.colors')}>
        {colors.length === 0 ? (
          t('mobileProductDetail.overview.notSpecifiedMany')
        ) : (
          <span className="flex flex-wrap justify-end gap-1 wrap-anywhere">
            {colors.map((color) => (
              <Badge key={color}>{color}</Badge>
            ))}
          </span>
        )}
      </Trait>
      {summary.product.notes && (
        <Trait label={t('mobileProductDetail.overview.note')}>
          <span className="whitespace-pre-line wrap-anywhere">{summary.product.notes}</span>
        </Trait>
      )}
      <h3 className="mt-2 text-small font-medium">{t('mobileProductDetail.overview.prices')}</h3>
      {canViewCosts && (
        <AmountRow label={t('mobileProductDetail.overview.cost')}>
          <Price amount={defaultUnitCost} />
        </AmountRow>
      )}
      <AmountRow label={t('mobileProductDetail.overview.wholesale')}>
        <Price amount={defaultWholesalePrice} />
      </AmountRow>
      <AmountRow strong label={t('mobileProductDetail.overview.retail')}>
        <Price size="heading" amount={defaultRetailPrice} />
      </AmountRow>
    </Disclosure>
  );
}

/**
 * A value too wide to stand beside its label wraps to the next line, where the automatic left
 * margin still keeps it at the right edge.
 */
function Trait({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className="flex min-h-8 flex-wrap items-baseline justify-between gap-x-4 py-1">
      <span className="text-ink-muted">{label}</span>
      <span className="ml-auto max-w-56 min-w-0 text-right">{children}</span>
    </div>
  );
}
