import { Button } from '../ui/Button';
import { ChevronDownIcon } from '../ui/icons';
import { PageHeader } from '../ui/PageHeader';
import { classNames } from '../ui/styles';
import { useText } from '../ui/use-text';
import { translateSalesText } from './texts/sales-texts';

export interface SaleScreenHeaderProps {
  showDateButton: boolean;
  dayKeyLabel: string;
  isDayKeyToday: boolean;
  isCorrectionDraft: boolean;
  dateButtonDisabled: boolean;
  onOpenDateSheet: () => void;
}

export function SaleScreenHeader({
  showDateButton,
  dayKeyLabel,
  isDayKeyToday,
  isCorrectionDraft,
  dateButtonDisabled,
  onOpenDateSheet,
}: SaleScreenHeaderProps) {
  const t = useText(translateSalesText);
  const labelKey = isCorrectionDraft ? 'sales.new.header.correctionDate' : 'sales.new.header.changeDate';
  return (
    <PageHeader
      title={t('sales.new.header.title')}
      className="pb-1!"
      action={
        showDateButton && (
          <Button
            look="text"
            aria-label={t(labelKey, { date: dayKeyLabel })}
            disabled={dateButtonDisabled}
            onClick={onOpenDateSheet}
            className={classNames(
              '-my-2',
              // A sale booked on another day is easily overlooked.
              !isDayKeyToday && 'bg-warning-tint px-3 text-warning!',
            )}
          >
            {!isDayKeyToday && <span aria-hidden="true" className="size-2 rounded-full bg-current" />}
            {dayKeyLabel}
            {!isCorrectionDraft && <ChevronDownIcon className="size-4.5" />}
          </Button>
        )
      }
    />
  );
}
