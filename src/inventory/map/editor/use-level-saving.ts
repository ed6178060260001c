import { useMemo, useState } from 'react';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { useLocale } from '../../../ui/LocaleProvider';
import { useSingleRun } from '../../../ui/use-single-run';
import { type MapTextKey, mapErrorText } from '../map-texts';
import type { WarehouseMapEditorProps } from './map-editor-props';

/** A level as it was sent to be stored, shown until it comes back from there. */
interface SentLevel {
  level: WarehouseMapLevel;
  /** It has no stored row yet; any other level without one was deleted meanwhile. */
  isNew: boolean;
}

export interface LevelSaving {
  /** The stored levels with those on their way in their place. */
  shownLevels: readonly WarehouseMapLevel[];
  isSaving: boolean;
  isSavingNow: () => boolean;
  hasUnsaved: boolean;
  error: string | null;
  setError: (error: string | null) => void;
  /** One at a time; answers whether it went well. An edit comes with the level that it was made on. */
  saveLevel: (level: WarehouseMapLevel, opened?: WarehouseMapLevel) => Promise<boolean>;
  deleteLevel: (levelId: string) => Promise<boolean>;
}

interface LevelStore extends Pick<WarehouseMapEditorProps, 'onSaveLevel' | 'onDeleteLevel'> {
  levels: readonly WarehouseMapLevel[];
}

export function useLevelSaving({ levels, onSaveLevel, onDeleteLevel }: LevelStore): LevelSaving {
  const { locale } = useLocale();
  const { isRunning, isRunningNow, run } = useSingleRun();
  const [error, setError] = useState<string | null>(null);
  const [sentLevels, setSentLevels] = useState<readonly SentLevel[]>([]);

  const awaited = sentLevels.filter((sent) => isAwaited(sent, levels));
  if (awaited.length < sentLevels.length) setSentLevels(awaited);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is no longer awaited is dropped at once, above
  const shownLevels = useMemo(() => layOver(levels, awaited), [levels, sentLevels]);

  const forget = (levelId: string) =>
    setSentLevels((sent) => sent.filter(({ level }) => level.id !== levelId));

  async function store(work: () => Promise<void>, errorKey: MapTextKey): Promise<boolean> {
    let isDone = false;
    await run(async () => {
      setError(null);
      try {
        await work();
        isDone = true;
      } catch (failure) {
        setError(mapErrorText(failure, locale, errorKey));
      }
    });
    return isDone;
  }

  function saveLevel(level: WarehouseMapLevel, opened?: WarehouseMapLevel): Promise<boolean> {
    return store(async () => {
      const isNew = !levels.some(({ id }) => id === level.id);
      setSentLevels((sent) => [...sent.filter((other) => other.level.id !== level.id), { level, isNew }]);
      try {
        await onSaveLevel(level, opened);
      } catch (failure) {
        forget(level.id);
        throw failure;
      }
    }, 'warehouseMap.error.save');
  }

  function deleteLevel(levelId: string): Promise<boolean> {
    return store(async () => {
      await onDeleteLevel(levelId);
      forget(levelId);
    }, 'warehouseMap.error.deleteLevel');
  }

  return {
    shownLevels,
    isSaving: isRunning,
    isSavingNow: isRunningNow,
    hasUnsaved: awaited.length > 0,
    error,
    setError,
    saveLevel,
    deleteLevel,
  };
}

function isAwaited({ level, isNew }: SentLevel, levels: readonly WarehouseMapLevel[]): boolean {
  const stored = levels.find(({ id }) => id === level.id);
  return stored ? stored.updatedAt < level.updatedAt : isNew;
}

function layOver(
  levels: readonly WarehouseMapLevel[],
  sentLevels: readonly SentLevel[],
): readonly WarehouseMapLevel[] {
  if (sentLevels.length === 0) return levels;
  const sent = new Map(sentLevels.map(({ level }) => [level.id, level]));
  const newLevels = sentLevels.filter(({ isNew }) => isNew).map(({ level }) => level);
  const known = new Set(levels.map(({ id }) => id));
  return [
    ...levels.map((level) => sent.get(level.id) ?? level),
    ...newLevels.filter(({ id }) => !known.has(id)),
  ];
}
