import type { DayKey } from '../../domain/format/days';
import { DateInputField, type DateInputFieldProps } from '../../ui/DateInputField';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { latestBookableDay } from '../rules/moments';

interface BookedDayFieldProps extends Omit<DateInputFieldProps, 'min' | 'max'> {
  /** Of what is in the books already and comes before this. */
  standingDayKey?: DayKey | undefined;
}

/** The day of what has happened: none that has not come yet. */
export function BookedDayField({ standingDayKey, ...field }: BookedDayFieldProps) {
  const today = useLiveTodayDayKey();
  return <DateInputField {...field} max={latestBookableDay(today, standingDayKey)} />;
}
