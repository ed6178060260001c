import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { translateMapText } from '../map-texts';

const marks = [
  { key: 'warehouseMap.legend.storage', look: 'bg-shelf border-line-strong' },
  { key: 'warehouseMap.legend.aisle', look: 'bg-aisle border-aisle' },
  { key: 'warehouseMap.legend.selected', look: 'bg-action-tint border-action' },
  { key: 'warehouseMap.legend.matched', look: 'bg-inverse border-inverse' },
] as const;

export function MapLegend() {
  const t = useText(translateMapText);
  return (
    <ul
      aria-label={t('warehouseMap.legend.aria')}
      className="flex flex-wrap justify-between gap-x-2 gap-y-1 py-3 text-small text-ink-muted"
    >
      {marks.map(({ key, look }) => (
        <li key={key} className="flex items-center gap-1.5">
          <span className={classNames('size-4 rounded-bar border-[1.5px]', look)} />
          {t(key)}
        </li>
      ))}
    </ul>
  );
}
