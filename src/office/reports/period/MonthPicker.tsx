/*
 * Lets the user pick a calendar month from a year with an arrow on either side and twelve chips
 * beneath it. It keeps no state of its own: arrows and chips alike report a complete year and
 * month, and the picker moves only when the parent passes the new value back.
 */
import type { CalendarMonth } from '../../../accounting/report/report-periods';
import { formatMonthYear } from '../../../domain/format/dates';
import { Chip } from '../../../ui/Choice';
import { IconButton } from '../../../ui/IconButton';
import { ChevronRightIcon } from '../../../ui/icons';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { translateReportsText } from '../texts/reports-texts';

/**
 * Counted from 1, as in the calendar value. The literal types let the number complete a text key
 * below and still be checked as a known key.
 */
const months = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12] as const;

export interface MonthPickerProps {
  value: CalendarMonth;
  onChange: (value: CalendarMonth) => void;
}

export function MonthPicker({ value, onChange }: MonthPickerProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const { year, month } = value;
  // The month is kept, so going forward from December 2025 chooses December 2026 at once, without
  // a further tap on a chip.
  const turnTo = (nextYear: number) => onChange({ year: nextYear, month });
  return (
    <div>
      <div className="flex items-center justify-between">
        <IconButton
          label={t('mobileReports.rangeControls.year.previousAria')}
          onClick={() => turnTo(year - 1)}
        >
          <ChevronRightIcon className="size-5 rotate-180" />
        </IconButton>
        <span className="text-heading" aria-live="polite">
          {year}
        </span>
        <IconButton label={t('mobileReports.rangeControls.year.nextAria')} onClick={() => turnTo(year + 1)}>
          <ChevronRightIcon className="size-5" />
        </IconButton>
      </div>
      <div className="mt-2 grid grid-cols-[repeat(auto-fit,minmax(max(3.5rem,25%-8px),1fr))] gap-2">
        {months.map((number) => (
          <Chip
            key={number}
            chosen={number === month}
            aria-label={t('mobileReports.filterSheet.month.selectAria', {
              month: formatMonthYear(year, number, locale),
            })}
            onClick={() => onChange({ year, month: number })}
          >
            {t(`mobileReports.rangeControls.month.short.${number}`)}
          </Chip>
        ))}
      </div>
    </div>
  );
}
