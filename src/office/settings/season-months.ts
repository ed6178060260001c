/*
 * Holds the rules for the selling months of each season and saves changes to them.
 * withSellingMonth makes one edit, and updateSeasonSellingMonths applies such an edit to the
 * stored settings, normalizes the result and queues it as a command.
 */
import { appSettingsSchema, type SeasonSellingMonths } from '../../domain/records/app-settings';
import { beginWrite } from '../../session/begin-write';
import { loadSettingsToChange } from '../../store/settings-to-change';
import { writeChange } from '../../sync/queue/write-change';

export type SellingSeason = keyof SeasonSellingMonths;

/**
 * The order in which the settings list the seasons.
 */
export const seasonOrder: readonly SellingSeason[] = ['winter', 'demi', 'summer'];

/**
 * Drops duplicates and anything but whole months from 1 to 12, then sorts by number, since the
 * default sort compares as text and puts 10 before 2. So [11, 2, 2, 13] becomes [2, 11], and an
 * empty list stays empty.
 */
export function normalizeSeasonSellingMonths(months: SeasonSellingMonths): SeasonSellingMonths {
  const normalize = (list: readonly number[]) =>
    [...new Set(list)]
      .filter((month) => Number.isInteger(month) && month >= 1 && month <= 12)
      .sort((left, right) => left - right);
  return {
    winter: normalize(months.winter),
    demi: normalize(months.demi),
    summer: normalize(months.summer),
  };
}

/**
 * Returns a new object and leaves the given one untouched. The month is taken out first and then
 * appended if wanted, so repeating a call adds no duplicate; order is left to normalizing.
 */
export function withSellingMonth(
  months: SeasonSellingMonths,
  season: SellingSeason,
  month: number,
  isSelling: boolean,
): SeasonSellingMonths {
  const others = months[season].filter((listed) => listed !== month);
  return { ...months, [season]: isSelling ? [...others, month] : others };
}

/** Starts from what is stored when its turn comes, so that of several quick presses none undoes another. */
export async function updateSeasonSellingMonths(
  change: (stored: SeasonSellingMonths) => SeasonSellingMonths,
): Promise<void> {
  const { session } = await beginWrite('canManageProducts');
  return writeChange(session, async (pendingChanges) => {
    const settings = await loadSettingsToChange(pendingChanges);
    // The other settings are carried over unchanged. If the schema rejects the result, parse
    // throws before a command is returned.
    const appSettings = appSettingsSchema.parse({
      ...settings,
      seasonSellingMonths: normalizeSeasonSellingMonths(change(settings.seasonSellingMonths)),
      updatedAt: Date.now(),
    });
    return {
      commands: [{ type: 'settings.update-seasons', payload: { appSettings } }],
      result: undefined,
    };
  });
}
