// What the draft comes to, and the button that takes it to the checkout.

import type { SaleType } from '../domain/records/sales';
import type { UiLocale } from '../domain/text/translate';
import { Badge } from '../ui/Badge';
import { Button } from '../ui/Button';
import { useLocale } from '../ui/LocaleProvider';
import { Money } from '../ui/Money';
import { SummaryBar } from '../ui/SummaryBar';
import { useIsLong } from '../ui/use-is-long';
import { useText } from '../ui/use-text';
import { translateSalesText } from './texts/sales-texts';

export interface SaleSummaryBarProps {
  saleType: SaleType;
  itemCountLabel: string;
  totalLabel: string;
  isCorrectionDraft: boolean;
  isPreparingFinalize: boolean;
  isRestoringRemovedLine: boolean;
  hasBlockingPriceEdits: boolean;
  hasStockShortage: boolean;
  finalizePreparationMessage: string;
  onOpenFinalize: () => void;
}

const typeTextKeys = {
  wholesale: 'sales.new.summary.type.wholesaleShort',
  retail: 'sales.new.summary.type.retailShort',
  return: 'sales.type.return',
} as const;

export function SaleSummaryBar({
  saleType,
  itemCountLabel,
  totalLabel,
  isCorrectionDraft,
  isPreparingFinalize,
  isRestoringRemovedLine,
  hasBlockingPriceEdits,
  hasStockShortage,
  finalizePreparationMessage,
  onOpenFinalize,
}: SaleSummaryBarProps) {
  const { locale } = useLocale();
  const t = useText(translateSalesText);
  const isLongPreparation = useIsLong(isPreparingFinalize);
  const operation = isCorrectionDraft ? 'correction' : saleType === 'return' ? 'return' : 'sale';
  const fullLabel = t(`sales.new.finalize.action.${operation}`);
  const label = hasBlockingPriceEdits ? t('sales.new.line.price.resolveBeforeFinalize') : fullLabel;
  const visibility = labelVisibility(isCorrectionDraft, locale);
  return (
    <div
      aria-busy={isPreparingFinalize || isRestoringRemovedLine || undefined}
      // The warning's row rises over the page instead of lifting it.
      className={hasStockShortage ? '-mt-4.5' : undefined}
    >
      <SummaryBar
        label={
          <>
            {t('sales.new.summary.total', { count: itemCountLabel })}
            {!hasStockShortage && (
              <Badge small className="max-[339px]:hidden">
                {t(typeTextKeys[saleType])}
              </Badge>
            )}
          </>
        }
        warning={
          hasStockShortage && (
            <Badge small tone="danger">
              {t('sales.new.summary.stockShortage')}
            </Badge>
          )
        }
        total={<Money size="title">{totalLabel}</Money>}
        action={
          <Button
            aria-label={isLongPreparation ? finalizePreparationMessage : label}
            disabled={hasBlockingPriceEdits || isRestoringRemovedLine}
            busy={isLongPreparation}
            busyLabel={finalizePreparationMessage}
            onClick={onOpenFinalize}
            // A removed line is back in a moment: the button must not blink.
            className="disabled:delay-300"
          >
            <span className={visibility.compact}>{t(`sales.new.finalize.action.${operation}Compact`)}</span>
            <span className={visibility.full}>{fullLabel}</span>
          </Button>
        }
      />
      {isLongPreparation && (
        <p role="status" className="sr-only">
          {finalizePreparationMessage}
        </p>
      )}
    </div>
  );
}

/** From which width on the full words fit beside a total of nine digits. */
function labelVisibility(isCorrectionDraft: boolean, locale: UiLocale) {
  if (isCorrectionDraft) return { compact: 'min-[480px]:hidden', full: 'max-[479px]:hidden' };
  return locale === 'ru'
    ? { compact: 'min-[380px]:hidden', full: 'max-[379px]:hidden' }
    : { compact: 'min-[440px]:hidden', full: 'max-[439px]:hidden' };
}
