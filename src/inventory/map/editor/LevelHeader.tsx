import { sumSafeIntegers } from '../../../domain/format/integers';
import { formatCount } from '../../../domain/format/numbers';
import { textLengthLimits } from '../../../domain/records/limits';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { Chip } from '../../../ui/Choice';
import { Field } from '../../../ui/Field';
import { useLocale } from '../../../ui/LocaleProvider';
import { classNames } from '../../../ui/styles';
import { TabStrip } from '../../../ui/TabStrip';
import { useText } from '../../../ui/use-text';
import { placementUnitForms, rowUnitForms, translateMapText } from '../map-texts';
import { addColumnEdit, addRowEdit, deleteLastColumnEdit, renameEdit } from './map-edits';
import { noOpenCell, noSelection } from './map-view';
import type { MapEditor } from './use-map-editor';

export function LevelTabs({ editor: { isFinder, isMobilePlacement, shown } }: { editor: MapEditor }) {
  const t = useText(translateMapText);
  const { levelsHere, level, location } = shown;
  if (!level) return null;
  const title = t(isFinder ? 'warehouseMap.levels.finder' : 'warehouseMap.levels.editor');
  return (
    <div className={classNames('-mx-4 border-t border-line', isFinder && 'flex items-center')}>
      {isFinder && <span className="shrink-0 pl-4 text-small text-ink-muted">{title}</span>}
      {!isFinder && !isMobilePlacement && (
        <p className="px-4 pt-3 text-small text-ink-muted">
          {title} · <b className="font-medium text-ink">{location?.label}</b>
        </p>
      )}
      <TabStrip
        label={title}
        tabs={levelsHere.map(({ id, label }) => ({ value: id, label }))}
        value={level.id}
        onChange={(levelId) =>
          shown.showLevel(level.locationId, levelId, {
            ...noOpenCell,
            ...noSelection,
            pendingProductMove: null,
          })
        }
        className="min-w-0"
      />
    </div>
  );
}

/** The level's name and size, and what can be switched on for it. */
export function LevelHeader({ editor }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const { isFinder, isMobilePlacement, isMobileLayout, isLayoutEditing, canEdit, shown, selectCells } =
    editor;
  const { level, view } = shown;
  if (isFinder || isMobilePlacement || !level) return null;
  const placementCount = sumSafeIntegers(
    level.cells.map(({ variantIds }) => variantIds.length),
    'Warehouse map placement count',
  );
  const facts = [
    t('warehouseMap.level.rowCount', { count: formatCount(level.rows, locale, rowUnitForms) }),
    t('warehouseMap.level.placementCount', {
      count: formatCount(placementCount, locale, placementUnitForms),
    }),
    ...(view.selectionMode ? [t('warehouseMap.level.cellSelection')] : []),
  ];
  return (
    <div className="-mx-4 border-t border-line px-4 py-3">
      {isLayoutEditing ? (
        <LevelNameField level={level} editor={editor} />
      ) : (
        <h3 className="text-heading">{level.label}</h3>
      )}
      <p className="pt-1 text-small text-ink-muted">{facts.join(' · ')}</p>
      {canEdit && (
        <div className="flex flex-wrap gap-2 pt-2">
          {!isMobileLayout && (
            <Chip
              chosen={view.layoutEditing}
              onClick={() => shown.update({ layoutEditing: !view.layoutEditing })}
            >
              {t(view.layoutEditing ? 'warehouseMap.level.layoutEnabled' : 'warehouseMap.level.editLayout')}
            </Chip>
          )}
          <Chip
            chosen={view.selectionMode}
            onClick={() =>
              view.selectionMode
                ? shown.update(noSelection)
                : selectCells(view.selectedCell ? [view.selectedCell] : [])
            }
          >
            {t(view.selectionMode ? 'warehouseMap.level.selectionEnabled' : 'warehouseMap.level.selectCells')}
          </Chip>
        </div>
      )}
    </div>
  );
}

interface LevelNameFieldProps {
  level: WarehouseMapLevel;
  editor: MapEditor;
}

/** Follows the level's name until something is typed; what is typed is saved when the field is left. */
function LevelNameField({ level, editor: { edits, isBusy, typedName, setTypedName } }: LevelNameFieldProps) {
  const t = useText(translateMapText);

  async function save() {
    const label = typedName?.trim() ?? '';
    const isDone = label === '' || label === level.label || (await edits.apply(renameEdit(label)));
    // He may be typing another one by now.
    if (isDone) setTypedName((now) => (now === typedName ? null : now));
  }

  return (
    <Field
      label={t('warehouseMap.level.name')}
      maxLength={textLengthLimits.short}
      value={typedName ?? level.label}
      disabled={isBusy}
      onText={setTypedName}
      onBlur={() => void save()}
      onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
    />
  );
}

export function LayoutBanner({ editor }: { editor: MapEditor }) {
  const t = useText(translateMapText);
  const { isLayoutEditing, isMobileLayout, isBusy, edits, shown, askToDeleteLevel } = editor;
  const { level, view, openCell } = shown;
  if (!isLayoutEditing || !level) return null;
  return (
    <section className="-mx-4 border-t border-line px-4 py-3">
      <h3 className="font-semibold">{t('warehouseMap.layout.enabled')}</h3>
      <p className="text-small text-ink-muted">{t('warehouseMap.layout.detail')}</p>
      <div className="flex flex-wrap gap-2 pt-2">
        <Chip disabled={isBusy} onClick={() => edits.edit(addRowEdit(openCell?.row))}>
          {t('warehouseMap.layout.addRow')}
        </Chip>
        <Chip disabled={isBusy} onClick={() => edits.edit(addColumnEdit())}>
          {t('warehouseMap.layout.addColumn')}
        </Chip>
        <Chip disabled={isBusy} onClick={() => edits.edit(deleteLastColumnEdit(view.selectedCell))}>
          {t('warehouseMap.layout.deleteColumn')}
        </Chip>
        <Chip disabled={isBusy} className="text-danger!" onClick={() => askToDeleteLevel(level)}>
          {t('warehouseMap.layout.deleteLevel')}
        </Chip>
        {!isMobileLayout && (
          <Chip onClick={() => shown.update({ layoutEditing: false })}>
            {t('warehouseMap.layout.disable')}
          </Chip>
        )}
      </div>
    </section>
  );
}
