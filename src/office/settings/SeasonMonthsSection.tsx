/*
 * Shows twelve month chips for each season and saves every press at once, without a separate save
 * button. The chosen months come from a live query on the local settings, and toggle writes
 * through updateSeasonSellingMonths, so a chip follows the stored settings and not a copy kept
 * here. The only local state is whether the last save failed.
 */
import { useState } from 'react';
import { attributeValueLabel } from '../../catalog/attributes/attribute-labels';
import { translateProductAttributesText } from '../../catalog/attributes/product-attributes-texts';
import { defaultSeasonSellingMonths } from '../../domain/records/app-settings';
import { loadLocalAppSettings } from '../../store/table-readers';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Chip } from '../../ui/Choice';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import {
  type SellingSeason,
  seasonOrder,
  updateSeasonSellingMonths,
  withSellingMonth,
} from './season-months';
import { translateSeasonSettingsText } from './settings-texts';

/**
 * Literal numbers, counted from 1 unlike those of a JavaScript Date, so that the keys
 * seasonSettings.month.1 to month.12 can be checked by the compiler.
 */
const monthNumbers = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12] as const;

/**
 * The defaults apply when no settings, or no months in them, are stored yet.
 */
const loadSellingMonths = async () =>
  (await loadLocalAppSettings())?.seasonSellingMonths ?? defaultSeasonSellingMonths;

/** In which months a customer is offered the goods of each season. */
export function SeasonMonthsSection() {
  const t = useText(translateSeasonSettingsText);
  const attributeText = useText(translateProductAttributesText);
  // The same defaults fill in while the query has no result, so the chips can be drawn at once.
  const sellingMonths = useLiveQuery(loadSellingMonths) ?? defaultSeasonSellingMonths;
  const [hasFailed, setFailed] = useState(false);

  // The direction of the change is taken from what the user sees. With 9 and 10 chosen, pressing 3
  // asks for it to be added and pressing 9 for it to be removed.
  async function toggle(season: SellingSeason, month: number) {
    const isSelling = !sellingMonths[season].includes(month);
    setFailed(false);
    try {
      // The month is applied to the list handed in as stored, not to the displayed one, so changes
      // saved in the meantime are kept.
      await updateSeasonSellingMonths((stored) => withSellingMonth(stored, season, month, isSelling));
    } catch {
      // One flag serves all the seasons: the alert stands below them and goes away with the next
      // press.
      setFailed(true);
    }
  }

  return (
    <Band title={t('seasonSettings.title')} caption={t('seasonSettings.description')}>
      <div className="grid gap-4 px-4 pt-1 pb-4">
        {seasonOrder.map((season) => {
          // Serves as the legend of the group and as part of each chip's spoken label, which would
          // otherwise be the same in all the seasons.
          const name = attributeValueLabel(attributeText, 'season', season);
          return (
            <fieldset key={season} className="min-w-0">
              <legend className="mb-1 font-semibold first-letter:uppercase">{name}</legend>
              <div className="grid grid-cols-[repeat(auto-fit,minmax(3rem,1fr))] gap-2">
                {monthNumbers.map((month) => {
                  const monthName = t(`seasonSettings.month.${month}`);
                  return (
                    <Chip
                      key={month}
                      chosen={sellingMonths[season].includes(month)}
                      aria-label={t('seasonSettings.monthAria', { month: monthName, season: name })}
                      className="px-0! text-small"
                      onClick={() => void toggle(season, month)}
                    >
                      {monthName}
                    </Chip>
                  );
                })}
              </div>
              {sellingMonths[season].length === 0 && (
                <p className="mt-1 text-small text-ink-muted">{t('seasonSettings.empty')}</p>
              )}
            </fieldset>
          );
        })}
        {hasFailed && <Alert>{t('seasonSettings.error')}</Alert>}
      </div>
    </Band>
  );
}
