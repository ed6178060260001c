import { SlidersIcon } from '../../../ui/icons';
import { useText } from '../../../ui/use-text';
import { translateFiltersText } from './filters-texts';

/** Says which purchases are shown; a tap changes it. */
export function PurchaseFilterBar({ summary, onOpen }: { summary: string; onOpen: () => void }) {
  const t = useText(translateFiltersText);
  return (
    <button
      type="button"
      aria-label={t('mobileProcurement.purchases.filters.changeLabel', { summary })}
      onClick={onOpen}
      className="focus-inside flex min-h-11 w-full items-center gap-3 px-4 text-left transition-colors active:bg-sunken"
    >
      <span className="min-w-0 flex-1 truncate text-small text-ink-muted">{summary}</span>
      <span className="flex items-center gap-2 font-medium text-action-ink">
        <SlidersIcon className="size-5" />
        {t('mobileProcurement.purchases.filters.action')}
      </span>
    </button>
  );
}
