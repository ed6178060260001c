// Which colours and sizes there are, and where the pieces of each lie.
import type { ReactNode } from 'react';
import type { ProductVariantRow } from '../../../catalog/summary/product-detail-summary';
import { formatNumber } from '../../../domain/format/numbers';
import { StockSyncTrustBadge } from '../../../inventory/StockSyncTrustBadge';
import { Badge } from '../../../ui/Badge';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { useLocale } from '../../../ui/LocaleProvider';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import type { ProductDetail } from '../model/product-detail';
import { currentStoreOf } from '../model/stock-advice';
import { variantAvailability, variantName } from '../model/variant-availability';
import { Pieces } from './Pieces';

interface VariantRestoring {
  /** Brings a hidden variant back; absent for somebody who may not. */
  onRestore?: ((variantId: string) => void) | undefined;
  restoringIds: ReadonlyMap<string, true>;
}

interface VariantsBandProps extends VariantRestoring {
  detail: ProductDetail;
}

export function VariantsBand({ detail, ...restoring }: VariantsBandProps) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const { variantRows } = detail.stock;
  const activeCount = variantRows.filter(({ isActive }) => isActive).length;
  if (variantRows.length === 1 && activeCount === 1) return null;
  return (
    <Band
      divided
      title={t('mobileProductDetail.variants.title')}
      note={
        variantRows.length > 1 &&
        t('mobileProductDetail.variants.activeSummary', {
          active: formatNumber(activeCount, locale),
          total: formatNumber(variantRows.length, locale),
        })
      }
    >
      {variantRows.length === 0 && (
        <p className="px-4 py-3 text-ink-muted">{t('mobileProductDetail.variants.empty')}</p>
      )}
      {variantRows.map((row) => (
        <VariantRow key={row.id} row={row} detail={detail} {...restoring} />
      ))}
    </Band>
  );
}

const availabilityTones = {
  archived: 'neutral',
  sellable: 'success',
  otherStore: 'info',
  warehouse: 'warning',
  out: 'danger',
} as const;

interface VariantRowProps extends VariantRestoring {
  row: ProductVariantRow;
  detail: ProductDetail;
}

function VariantRow({ row, detail, onRestore, restoringIds }: VariantRowProps) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const { isActive, onHandByLocationId, stockSyncTrust } = row;
  const hereOnHand = onHandByLocationId[detail.summary.currentStoreLocationId ?? ''] ?? 0;
  const availability = variantAvailability(row, hereOnHand);
  const name = variantName(row, locale);
  return (
    <div className="px-4 py-2">
      <div className="flex flex-wrap items-center justify-between gap-x-3">
        <span className={classNames('font-semibold wrap-anywhere', !isActive && 'text-ink-muted')}>
          {name}
        </span>
        <Badge tone={availabilityTones[availability]} className="ml-auto">
          {t(`mobileProductDetail.variants.status.${availability}`)}
        </Badge>
      </div>
      {!isActive && (
        <div className="flex flex-wrap items-center justify-between gap-x-3 text-small text-ink-muted">
          {t('mobileProductDetail.variants.hidden')}
          {onRestore && (
            <Button
              look="text"
              busy={restoringIds.has(row.id)}
              aria-label={t('mobileProductDetail.variants.restoreAria', { variant: name })}
              onClick={() => onRestore(row.id)}
              className="-my-3 ml-auto"
            >
              {t('mobileProductDetail.variants.restore')}
            </Button>
          )}
        </div>
      )}
      <StockSyncTrustBadge trust={stockSyncTrust} />
      <VariantFigures row={row} detail={detail} hereOnHand={hereOnHand} />
    </div>
  );
}

interface VariantFiguresProps {
  row: ProductVariantRow;
  detail: ProductDetail;
  hereOnHand: number;
}

/** The figures of all variants stand in the same columns; a single one that lies here alone needs no others. */
function VariantFigures({ row, detail, hereOnHand }: VariantFiguresProps) {
  const t = useText(translateProductDetailText);
  const { summary, stock, coversAllStores } = detail;
  const { storeOnHand, warehouseOnHand, totalOnHand } = row;
  const liesElsewhere = storeOnHand !== hereOnHand || warehouseOnHand > 0;
  const [here, stores, warehouses] = coversAllStores
    ? (['currentStore', 'metric.stores', 'metric.warehouses'] as const)
    : (['current', 'metric.store', 'metric.warehouse'] as const);
  return (
    <div className="mt-1 flex flex-wrap items-end gap-x-2">
      <Figure label={currentStoreOf(summary).name ?? t(`mobileProductDetail.inventory.${here}`)} isHere>
        {hereOnHand}
      </Figure>
      {(stock.variantRows.length > 1 || liesElsewhere) && (
        <>
          <Figure label={t(`mobileProductDetail.inventory.${stores}`)}>{storeOnHand}</Figure>
          <Figure label={t(`mobileProductDetail.inventory.${warehouses}`)}>{warehouseOnHand}</Figure>
          <Figure label={t('mobileProductDetail.variants.total')}>{totalOnHand}</Figure>
        </>
      )}
    </div>
  );
}

interface FigureProps {
  label: ReactNode;
  /** In the store where the user is: what he can sell stands out. */
  isHere?: boolean;
  children: number;
}

function Figure({ label, isHere = false, children }: FigureProps) {
  const isLit = isHere && children > 0;
  return (
    <span
      className={classNames(
        isHere ? 'flex-[2_1_6rem]' : 'flex-[1_1_4rem] text-right',
        isLit && 'text-action-ink',
      )}
    >
      <span className={classNames('block text-micro', isLit ? 'font-medium' : 'text-ink-muted')}>
        {label}
      </span>
      <Pieces>{children}</Pieces>
    </span>
  );
}
