// Says beside a stock number that it may not be the last word: a change is on its way or was refused.
import { translatorOf } from '../domain/text/translate';
import { useLocale } from '../ui/LocaleProvider';
import { classNames } from '../ui/styles';
import { stockSyncTextsRu } from './stock-sync-texts.ru';
import { stockSyncTextsUz } from './stock-sync-texts.uz';
import type { StockSyncTrust } from './stock-trust';

export const translateStockSyncText = translatorOf({ ru: stockSyncTextsRu, 'uz-Latn': stockSyncTextsUz });

export interface StockSyncTrustBadgeProps {
  trust: StockSyncTrust | null;
  /** Lets a control name the badge as its description. */
  id?: string;
  className?: string;
}

export function StockSyncTrustBadge({ trust, id, className }: StockSyncTrustBadgeProps) {
  const { locale } = useLocale();
  if (trust === null) return null;
  return (
    <p
      id={id}
      role={trust === 'recovering' ? 'alert' : 'status'}
      className={classNames(
        'flex items-baseline gap-1.5 text-micro',
        trust === 'pending' ? 'text-warning' : 'text-danger',
        className,
      )}
    >
      <span aria-hidden="true" className="size-2 shrink-0 rounded-full bg-current" />
      {translateStockSyncText(locale, `stockSync.${trust}`)}
    </p>
  );
}
