import { type DayKey, parseDayKey } from '../../domain/format/days';
import { addSafeIntegers } from '../../domain/format/integers';

/** Later than every version that the change replaces, also on a phone whose clock is behind. */
export function nextActionTimestamp(label: string, ...priorTimes: (number | null | undefined)[]): number {
  const times = priorTimes.filter((time) => time !== null && time !== undefined);
  return Math.max(Date.now(), ...times.map((time) => addSafeIntegers(time, 1, label)));
}

/** From the day after it was expected. */
export function isOverdueOn(expected: DayKey | null, today: DayKey): boolean {
  return expected !== null && expected < today;
}

/**
 * Nothing is booked ahead of its day, unless it comes after what stands on a later one already: the phone that has booked
 * that may be ahead of time, or this one behind.
 */
export function latestBookableDay(today: DayKey, standing: DayKey = today): DayKey {
  return standing > today ? standing : today;
}

/** What is entered for a day counts from its noon UTC, which is still that day in Tashkent. */
export function dayKeyToNoonUtc(dayKey: DayKey, fallback = Date.now()): number {
  return parseDayKey(dayKey)?.getTime() ?? fallback;
}
