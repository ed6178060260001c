import { useMemo, useRef, useState } from 'react';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { useLocale } from '../../../ui/LocaleProvider';
import { useSingleRun } from '../../../ui/use-single-run';
import { type MapTextKey, mapErrorText } from '../map-texts';
import type { WarehouseMapEditorProps } from './map-editor-props';

/** A level as it was sent to be stored, shown until it comes back from there. */
interface SentLevel {
  level: WarehouseMapLevel;
  /** A new one has no stored row yet; any other without one was deleted meanwhile. */
  change: 'new' | 'edited' | 'deleted';
}

export interface LevelSaving {
  /** The stored levels with those on their way in their place. */
  shownLevels: readonly WarehouseMapLevel[];
  /** A level is being added or deleted: nothing else may begin. */
  isBusy: boolean;
  isBusyNow: () => boolean;
  hasUnsaved: boolean;
  error: string | null;
  setError: (error: string | null) => void;
  /** Answers whether it went well. An edit comes with the level that it was made on. */
  saveLevel: (level: WarehouseMapLevel, opened: WarehouseMapLevel) => Promise<boolean>;
  addLevel: (level: WarehouseMapLevel) => Promise<boolean>;
  deleteLevel: (level: WarehouseMapLevel) => Promise<boolean>;
}

interface LevelStore extends Pick<WarehouseMapEditorProps, 'onSaveLevel' | 'onDeleteLevel'> {
  levels: readonly WarehouseMapLevel[];
}

export function useLevelSaving({ levels, onSaveLevel, onDeleteLevel }: LevelStore): LevelSaving {
  const { locale } = useLocale();
  const { isRunning, isRunningNow, run } = useSingleRun();
  const latestWork = useRef(Promise.resolve());
  const [error, setError] = useState<string | null>(null);
  const [sentLevels, setSentLevels] = useState<readonly SentLevel[]>([]);

  const awaited = sentLevels.filter((sent) => isAwaited(sent, levels));
  if (awaited.length < sentLevels.length) setSentLevels(awaited);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is no longer awaited is dropped at once, above
  const shownLevels = useMemo(() => layOver(levels, awaited), [levels, sentLevels]);

  /** Each tap counts, in its order. What was made on a level that could not be saved fails with that. */
  async function store(work: () => Promise<void>, errorKey: MapTextKey): Promise<boolean> {
    setError(null);
    const storing = latestWork.current.then(work);
    latestWork.current = storing;
    try {
      await storing;
      return true;
    } catch (failure) {
      setError(mapErrorText(failure, locale, errorKey));
      return false;
    } finally {
      if (latestWork.current === storing) latestWork.current = Promise.resolve();
    }
  }

  async function send(sent: SentLevel, opened?: WarehouseMapLevel): Promise<boolean> {
    const { level, change } = sent;
    setSentLevels((others) => [...others.filter((other) => other.level.id !== level.id), sent]);
    const isStored = await (change === 'deleted'
      ? store(() => onDeleteLevel(level.id), 'warehouseMap.error.deleteLevel')
      : store(() => onSaveLevel(level, opened), 'warehouseMap.error.save'));
    if (!isStored) setSentLevels((others) => others.filter((other) => other !== sent));
    return isStored;
  }

  async function once(work: () => Promise<boolean>): Promise<boolean> {
    let isDone = false;
    await run(async () => {
      isDone = await work();
    });
    return isDone;
  }

  return {
    shownLevels,
    isBusy: isRunning,
    isBusyNow: isRunningNow,
    hasUnsaved: awaited.length > 0,
    error,
    setError,
    saveLevel: (level, opened) =>
      send({ level, change: levels.some(({ id }) => id === level.id) ? 'edited' : 'new' }, opened),
    addLevel: (level) => once(() => send({ level, change: 'new' })),
    deleteLevel: (level) => once(() => send({ level, change: 'deleted' })),
  };
}

function isAwaited({ level, change }: SentLevel, levels: readonly WarehouseMapLevel[]): boolean {
  const stored = levels.find(({ id }) => id === level.id);
  if (!stored) return change === 'new';
  return change === 'deleted' || stored.updatedAt < level.updatedAt;
}

function layOver(
  levels: readonly WarehouseMapLevel[],
  sentLevels: readonly SentLevel[],
): readonly WarehouseMapLevel[] {
  if (sentLevels.length === 0) return levels;
  const sent = new Map(sentLevels.map((one) => [one.level.id, one]));
  const newLevels = sentLevels.filter(({ change }) => change === 'new').map(({ level }) => level);
  const known = new Set(levels.map(({ id }) => id));
  return [
    ...levels
      .filter(({ id }) => sent.get(id)?.change !== 'deleted')
      .map((level) => sent.get(level.id)?.level ?? level),
    ...newLevels.filter(({ id }) => !known.has(id)),
  ];
}
