/** The business lives by one clock, whatever the zone of the device. */
export const businessTimeZone = 'Asia/Tashkent';

/** A business day as YYYY-MM-DD; the order of the texts is the order of the days. */
export type DayKey = string;

/** A point in time: a date, or milliseconds since the epoch. */
export type Instant = Date | number;

/** Tashkent has no summer time. The platform's own formatter would take a slow phone 0.1 s of every start to build. */
const aheadOfUtcMs = 5 * 3_600_000;
const dayMs = 24 * 3_600_000;

export function toDayKey(instant: Instant): DayKey {
  return businessClock(instant).slice(0, 10);
}

export function msUntilTomorrow(now: number): number {
  return dayMs - ((now + aheadOfUtcMs) % dayMs);
}

/** The hour and the minute, as 09:05. */
export function toClockTime(instant: Instant): string {
  return businessClock(instant).slice(11, 16);
}

function businessClock(instant: Instant): string {
  return new Date(Number(instant) + aheadOfUtcMs).toISOString();
}

export function addDaysToDayKey(dayKey: DayKey, days: number): DayKey {
  const date = new Date(`${dayKey}T00:00:00.000Z`);
  date.setUTCDate(date.getUTCDate() + days);
  return date.toISOString().slice(0, 10);
}

export function isDayKeyInRange(dayKey: DayKey, from: DayKey, to: DayKey): boolean {
  return from <= dayKey && dayKey <= to;
}

/** Noon UTC of the day, or null when the text names no real date. */
export function parseDayKey(text: string): Date | null {
  if (!/^\d{4}-\d{2}-\d{2}$/.test(text)) return null;
  const noon = new Date(`${text}T12:00:00.000Z`);
  // The platform reads 30 February as 2 March, so the date has to read back as it was written.
  return !Number.isNaN(noon.getTime()) && noon.toISOString().startsWith(text) ? noon : null;
}

export function dayKeyToDottedDate(text: string): string {
  const [year, month, day, ...rest] = text.split('-');
  return year && month && day && rest.length === 0 ? `${day}.${month}.${year}` : text;
}
