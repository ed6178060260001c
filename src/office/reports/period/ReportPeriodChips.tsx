/*
 * Shows the quick periods as a row of chips, with a calendar chip at the end that opens the sheet
 * for everything else. Which chip is lit is worked out from the range in use and not from the last
 * tap. A quick chip reports just its name, while the sheet reports a full request; the parent
 * turns either into a range and passes it back.
 */
import { useState } from 'react';
import { Chip } from '../../../ui/Choice';
import { CalendarIcon } from '../../../ui/icons';
import { useLocale } from '../../../ui/LocaleProvider';
import { ScrollRow } from '../../../ui/ScrollRow';
import { useText } from '../../../ui/use-text';
import { translateReportsText } from '../texts/reports-texts';
import { reportContextLabel } from './period-labels';
import { type QuickPeriod, quickPeriodOf, quickPeriodOptions } from './quick-periods';
import { ReportPeriodSheet, type ReportPeriodSheetProps } from './ReportPeriodSheet';

interface ReportPeriodChipsProps extends Pick<ReportPeriodSheetProps, 'range' | 'rememberedDays'> {
  todayDayKey: string;
  onQuickPeriodChange: (period: QuickPeriod) => void;
  onApplyPeriod: ReportPeriodSheetProps['onApply'];
}

export function ReportPeriodChips({
  range,
  todayDayKey,
  rememberedDays,
  onQuickPeriodChange,
  onApplyPeriod,
}: ReportPeriodChipsProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  // The sheet is mounted only while this is true, so each opening starts a new form from the range
  // then in use.
  const [isChoosing, setChoosing] = useState(false);
  // A single day picked in the sheet that happens to be yesterday lights the "yesterday" chip,
  // since only the days are compared.
  const period = quickPeriodOf(range, todayDayKey);
  // These two have no chip of their own, so the calendar chip is lit for them and names the range
  // in its label.
  const isOther = period === 'all' || period === 'custom';
  return (
    <>
      <ScrollRow
        role="group"
        aria-label={t('mobileReports.rangeControls.kicker')}
        chosen={period}
        className="gap-2 px-4 py-2"
      >
        {quickPeriodOptions.map(({ value, label }) => (
          <Chip
            key={value}
            chosen={value === period}
            className="grow text-small whitespace-nowrap"
            onClick={() => onQuickPeriodChange(value)}
          >
            {t(label)}
          </Chip>
        ))}
        <Chip
          chosen={isOther}
          className="min-w-11 shrink-0"
          aria-label={
            isOther
              ? t('mobileReports.periodChips.otherActive', {
                  range: reportContextLabel(range, todayDayKey, locale),
                })
              : t('mobileReports.periodChips.other')
          }
          onClick={() => setChoosing(true)}
        >
          <CalendarIcon className="size-5" />
        </Chip>
      </ScrollRow>
      {isChoosing && (
        <ReportPeriodSheet
          range={range}
          rememberedDays={rememberedDays}
          onApply={onApplyPeriod}
          onClose={() => setChoosing(false)}
        />
      )}
    </>
  );
}
