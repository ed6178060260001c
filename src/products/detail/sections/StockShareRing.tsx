import { ColorDot } from '../../../ui/ColorDot';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import { type LocationChartRow, stockShareRingFill } from '../model/location-chart';
import { Pieces } from './Pieces';

interface StockShareRingProps {
  rows: readonly LocationChartRow[];
  totalOnHand: number;
}

/** The same shares at a glance, where there is room beside the bars. */
export function StockShareRing({ rows, totalOnHand }: StockShareRingProps) {
  const t = useText(translateProductDetailText);
  return (
    <aside aria-hidden="true" className="w-56 px-4 pb-4 max-xl:hidden">
      <div
        className="grid size-36 mx-auto place-items-center rounded-full"
        style={{ background: stockShareRingFill(rows) }}
      >
        <div className="grid size-28 place-content-center rounded-full bg-surface text-center">
          <Pieces size="heading">{totalOnHand}</Pieces>
          <span className="text-small text-ink-muted">{t('mobileProductDetail.locations.total')}</span>
        </div>
      </div>
      <ul className="mt-3 text-small">
        {rows.map(({ locationId, name, color, quantity }) => (
          <li key={locationId} className="flex items-baseline gap-2">
            <ColorDot color={color} className="size-2!" />
            <span className="min-w-0 flex-1">{name}</span>
            <Pieces size="small">{quantity}</Pieces>
          </li>
        ))}
      </ul>
    </aside>
  );
}
