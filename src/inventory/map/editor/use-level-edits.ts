import { useMemo } from 'react';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLatest } from '../../../ui/use-latest';
import { useStateUntil } from '../../../ui/use-state-until';
import { type MapTextKey, mapErrorText } from '../map-texts';
import { hasSameContent } from '../merge-map-level';
import type { MapEdit, MapQuestion } from './map-edits';
import type { LevelSaving } from './use-level-saving';
import type { ShownLevel } from './use-shown-level';

interface MapConfirmation extends MapQuestion {
  onConfirm: () => Promise<unknown>;
}

/** Each edit saves the whole level at once; the last one can be undone. */
export function useLevelEdits(shown: ShownLevel, saving: LevelSaving) {
  const { locale } = useLocale();
  const { level, view } = shown;
  const latest = useLatest(shown);
  // Another phone may delete the level that was asked about: the answer must not change the next one.
  const [confirmation, setConfirmation] = useStateUntil<MapConfirmation | null>(level?.id ?? '', null);
  // Another phone may have changed the level since: going back would then take that away as well.
  const undoEntry = useMemo(
    () => (level && view.undoEntry && hasSameContent(level, view.undoEntry.after) ? view.undoEntry : null),
    [level, view.undoEntry],
  );

  function refuse(failure: unknown, errorKey: MapTextKey): void {
    saving.setError(mapErrorText(failure, locale, errorKey));
  }

  function changedLevel({ change, errorKey }: MapEdit): WarehouseMapLevel | null {
    const before = latest.current.level;
    if (!before || saving.isBusyNow()) return null;
    try {
      return asNewest(change(before), before);
    } catch (failure) {
      refuse(failure, errorKey);
      return null;
    }
  }

  /** What shows afterwards shows at once: the next tap is meant for that. Answers whether it was saved. */
  async function apply(edit: MapEdit): Promise<boolean> {
    const { level: before, view: viewBefore, show } = latest.current;
    const after = changedLevel(edit);
    if (!before || !after) return false;
    const next = { ...viewBefore, ...edit.next?.(after) };
    if (after === before) {
      show(next);
      return true;
    }
    const { selectedCell } = viewBefore;
    const undoEntry = edit.done && { before, after, selectedCell, message: edit.done };
    const takeBack = show({ ...next, undoEntry });
    const isSaved = await saving.saveLevel(after, before);
    if (!isSaved) takeBack();
    return isSaved;
  }

  function ask(question: MapQuestion, onConfirm: () => Promise<unknown>): void {
    setConfirmation({ ...question, onConfirm });
  }

  /** Asks first where products or cells would go. What can't be done is refused before the question. */
  function edit(wanted: MapEdit): void {
    if (!wanted.question) void apply(wanted);
    else if (changedLevel(wanted)) ask(wanted.question, () => apply(wanted));
  }

  async function undo(): Promise<void> {
    if (!level || !undoEntry) return;
    const { before, selectedCell } = undoEntry;
    shown.update({ selectedCell });
    await saving.saveLevel(asNewest({ ...before, updatedAt: Date.now() }, level), level);
  }

  async function confirm(): Promise<void> {
    setConfirmation(null);
    try {
      await confirmation?.onConfirm();
    } catch (failure) {
      refuse(failure, 'warehouseMap.error.action');
    }
  }

  return {
    edit,
    apply,
    ask,
    undo,
    undoEntry,
    confirmation,
    confirm,
    cancelConfirmation: () => setConfirmation(null),
  };
}

/** Until a level is stored the later one shows, and the phone that changed it last may be ahead of this one's clock. */
function asNewest(changed: WarehouseMapLevel, before: WarehouseMapLevel): WarehouseMapLevel {
  if (changed === before || changed.updatedAt > before.updatedAt) return changed;
  return { ...changed, updatedAt: before.updatedAt + 1 };
}
