import { PackageOpen } from 'lucide-react';
import { formatNumber } from '../../../domain/format/numbers';
import { textLengthLimits } from '../../../domain/records/limits';
import { Button } from '../../../ui/Button';
import { Choice } from '../../../ui/Choice';
import { useLocale } from '../../../ui/LocaleProvider';
import { SearchField } from '../../../ui/SearchField';
import { SelectChip } from '../../../ui/SelectChip';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { translateMapText } from '../map-texts';
import { SearchResults } from './SearchResults';
import type { MapEditor, MobileMapMode } from './use-map-editor';

/** Which warehouse, what to do there, and where something lies. */
export function MapToolbar({ editor }: { editor: MapEditor }) {
  const { isFinder, isMobile, isMobileLayout, canEdit, search } = editor;
  const hasSearch = !isMobileLayout;
  return (
    <>
      <div className={classNames('flex flex-wrap items-center gap-2 pt-2', !hasSearch && 'pb-2')}>
        <WarehousePicker editor={editor} />
        {isMobile && !isFinder && <MobileMapModeSwitch editor={editor} />}
        {canEdit && (!isMobile || isMobileLayout) && <AddLevelButton editor={editor} />}
      </div>
      {hasSearch && (
        <div>
          {/* With a text in it the field stays at the top until its results have left. */}
          <div
            className={classNames(
              '-mx-4 flex gap-2 bg-surface px-4 py-2',
              search.isSearching && 'sticky top-0 z-10',
            )}
          >
            <MapSearchField editor={editor} />
            <UnplacedButton editor={editor} />
          </div>
          <SearchResults editor={editor} />
        </div>
      )}
    </>
  );
}

function WarehousePicker({ editor: { data, shown, isFinder } }: { editor: MapEditor }) {
  const t = useText(translateMapText);
  if (isFinder && data.warehouses.length === 1) {
    return (
      <div className="flex flex-1 items-baseline justify-between gap-3 py-1">
        <span className="text-ink-muted">{t('warehouseMap.header.warehouse')}</span>
        <span className="font-semibold">{shown.location?.label}</span>
      </div>
    );
  }
  return (
    <SelectChip
      label={t(isFinder ? 'warehouseMap.header.mappedWarehouse' : 'warehouseMap.header.warehouse')}
      options={data.warehouses.map(({ id, label }) => ({ value: id, label }))}
      value={shown.location?.id ?? ''}
      onChange={(locationId) => shown.showLevel(locationId, null)}
      className="grow"
    />
  );
}

function MobileMapModeSwitch({ editor: { mobileMode, changeMobileMode } }: { editor: MapEditor }) {
  const t = useText(translateMapText);
  return (
    <section aria-label={t('warehouseMap.mobile.mode.region')} className="grow">
      <Choice<MobileMapMode>
        label={t('warehouseMap.mobile.mode.group')}
        options={[
          { value: 'placement', label: t('warehouseMap.mobile.mode.placement') },
          {
            value: 'layout',
            label: (
              <span>
                {t('warehouseMap.mobile.mode.layout')}
                <span className="block text-micro font-normal">
                  {t('warehouseMap.mobile.mode.layoutHint')}
                </span>
              </span>
            ),
          },
        ]}
        value={mobileMode}
        onChange={changeMobileMode}
      />
    </section>
  );
}

export function AddLevelButton({ editor, isFirst = false }: { editor: MapEditor; isFirst?: boolean }) {
  const { isMobile, isBusy, shown, showLevelDialog, createLevel, suggestedLevelLabel } = editor;
  const t = useText(translateMapText);
  const label = isMobile ? 'warehouseMap.header.addLevelShort' : 'warehouseMap.header.addLevel';
  return (
    <Button
      look={isFirst ? 'primary' : 'secondary'}
      compact
      disabled={isBusy || !shown.location}
      onClick={() => (isMobile ? showLevelDialog(true) : void createLevel({ label: suggestedLevelLabel }))}
    >
      {t(isFirst ? 'warehouseMap.levels.createFirst' : label)}
    </Button>
  );
}

function MapSearchField({ editor: { isMobilePlacement, isFinder, search } }: { editor: MapEditor }) {
  const t = useText(translateMapText);
  return (
    <SearchField
      label={t(isFinder ? 'warehouseMap.search.findProduct' : 'warehouseMap.search.aria')}
      placeholder={t(
        isMobilePlacement ? 'warehouseMap.search.placeholder' : 'warehouseMap.search.queryPlaceholder',
      )}
      maxLength={textLengthLimits.searchQuery}
      value={search.query}
      onChange={search.setQuery}
      className="min-w-0 flex-1"
    />
  );
}

function UnplacedButton({ editor }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const { isMobilePlacement, data, search, isUnplacedListOpen, setUnplacedListOpen } = editor;
  if (!isMobilePlacement || search.isSearching || data.unplacedStock.length === 0) return null;
  const count = formatNumber(data.unplacedStock.length, locale);
  return (
    <button
      type="button"
      aria-label={translateMapText(locale, 'warehouseMap.search.unplacedAria', { count })}
      aria-expanded={isUnplacedListOpen}
      onClick={() => setUnplacedListOpen(!isUnplacedListOpen)}
      className={classNames(
        'relative grid size-12 shrink-0 place-items-center rounded-full border-[1.5px] transition-[scale,color,background-color] active:scale-[0.97]',
        isUnplacedListOpen
          ? 'border-action bg-action-tint text-action-ink'
          : 'border-transparent bg-sunken text-ink',
      )}
    >
      <PackageOpen className="size-5" />
      <span className="absolute -top-1.5 -right-1.5 grid min-w-5 place-items-center rounded-full bg-inverse px-1 py-0.5 text-micro font-medium text-on-inverse">
        {count}
      </span>
    </button>
  );
}
