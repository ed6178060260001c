// How much is here, at what price, and what is to be done about it first.
import { Pencil } from 'lucide-react';
import type { ReactNode } from 'react';
import { useCurrentCapabilities } from '../../../session/use-current-capabilities';
import { Badge } from '../../../ui/Badge';
import { Hero } from '../../../ui/Hero';
import { IconButton } from '../../../ui/IconButton';
import { BackRow } from '../../../ui/PageHeader';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import type { ProductDetail } from '../model/product-detail';
import { currentStoreOf, productStockStatus } from '../model/stock-advice';
import { Pieces } from './Pieces';
import { Price } from './Price';
import { type StockActionHandlers, StockActions } from './StockActions';

/**
 * The three stock handlers are not used here: the rest props carry them to StockActions, so a
 * handler added to StockActionHandlers gets there without a change in this component.
 */
interface ProductHeroProps extends StockActionHandlers {
  detail: ProductDetail;
  onBack: () => void;
  onEdit: () => void;
}

/**
 * Needs a tone for each StockStatus. 'storeOut' and 'low' share the warning tone and differ only
 * in their text.
 */
const statusTones = { out: 'danger', storeOut: 'warning', low: 'warning', available: 'success' } as const;

export function ProductHero({ detail, onBack, onEdit, ...handlers }: ProductHeroProps) {
  const t = useText(translateProductDetailText);
  // Decides only about the pencil. StockActions asks for the capabilities itself.
  const { canManageProducts } = useCurrentCapabilities();
  // The store's figure, the status and the prices come from summary, the total below them from
  // stock. coversAllStores does no more than choose a label.
  const { summary, stock, coversAllStores } = detail;
  const { category, modelName, notes } = summary.product;
  // The name is null when no location row is marked as the current store; the label then falls
  // back to a general text chosen by coversAllStores.
  const store = currentStoreOf(summary);
  // Rests on the same currentStoreOf as the figure, so badge and figure agree. With 12 pieces in
  // total, 0 in the store gives 'storeOut', 4 gives 'low' because min(4, 12) is within the limit
  // of 5, and 6 gives 'available'.
  const status = productStockStatus(summary);
  return (
    <Hero>
      <BackRow
        label={t('mobileProductDetail.hero.back')}
        onBack={onBack}
        caption={
          <>
            {category}
            <Badge tone={statusTones[status]}>{t(`mobileProductDetail.status.${status}`)}</Badge>
          </>
        }
        action={
          canManageProducts && (
            <IconButton
              label={t('mobileProductDetail.hero.edit')}
              onClick={onEdit}
              className="-mr-3 text-action-ink"
            >
              <Pencil className="size-5.5" />
            </IconButton>
          )
        }
      />
      <h1 className="line-clamp-2 text-title wrap-anywhere">{modelName}</h1>
      {notes && <p className="line-clamp-2 text-small text-ink-muted">{notes}</p>}
      <div className="mt-3 flex flex-wrap items-baseline-last justify-between gap-x-4">
        <Figure
          label={
            store.name ??
            t(`mobileProductDetail.inventory.${coversAllStores ? 'currentStore' : 'metric.store'}`)
          }
        >
          <Pieces size="figure">{store.onHand}</Pieces>
        </Figure>
        <div className="flex flex-wrap items-baseline-last gap-x-4">
          <Figure label={t('mobileProductDetail.hero.wholesale')}>
            <Price size="heading" amount={summary.defaultWholesalePrice} />
          </Figure>
          <Figure label={t('mobileProductDetail.hero.retail')}>
            <Price size="heading" amount={summary.defaultRetailPrice} />
          </Figure>
        </div>
      </div>
      <div className="text-small text-ink-muted">
        {t('mobileProductDetail.hero.total')}{' '}
        <Pieces size="small" className="text-ink *:text-small">
          {stock.totalOnHand}
        </Pieces>
      </div>
      <StockActions summary={summary} {...handlers} />
    </Hero>
  );
}

/**
 * The value comes last in the block because the rows around it align on the last baseline: so the
 * large stock figure and the smaller prices stand on one line.
 */
function Figure({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div>
      <div className="text-small text-ink-muted">{label}</div>
      {children}
    </div>
  );
}
