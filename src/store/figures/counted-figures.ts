// Kept figures twice: as the stored rows have them, and as the user sees them, with what waits for the server. Both are
// packed, as after a day without a connection the second take long to work out.
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { currentBuild } from '../change-writer';
import type { Identified } from '../row-journal';
import { replaceFigures } from './sums';

export interface Counted<Figure> {
  stored: readonly Figure[];
  /** With what waits for the server. */
  shown: readonly Figure[];
  pendingChanges: readonly LocalPendingChange[];
  /** Fresh from its pack it knows them by their ids alone. */
  packedIds?: readonly string[];
}

export const unchanged = <Figure>(stored: readonly Figure[]): Counted<Figure> => ({
  stored,
  shown: stored,
  pendingChanges: [],
});

export const waitingCount = ({ packedIds, pendingChanges }: Counted<unknown>): number =>
  (packedIds ?? pendingChanges).length;

/** In the pack: what the waiting changes made of the figures. After a day without a connection they are thousands. */
export interface WaitingNote<Figure> {
  /** Another build may make other rows of the same command. */
  build: string;
  changeIds: readonly string[];
  changedIds: readonly string[];
  figures: readonly Figure[];
}

export function noteOfWaiting<Figure extends Identified>({
  stored,
  shown,
  pendingChanges,
}: Counted<Figure>): WaitingNote<Figure> | undefined {
  if (pendingChanges.length === 0) return undefined;
  const [before, after] = [new Set(stored), new Set(shown)];
  const figures = shown.filter((figure) => !before.has(figure));
  const changed = [...figures, ...stored.filter((figure) => !after.has(figure))];
  return {
    build: currentBuild,
    changeIds: pendingChanges.map(({ id }) => id),
    changedIds: changed.map(({ id }) => id),
    figures,
  };
}

export function withNote<Figure extends Identified>(
  stored: readonly Figure[],
  note: WaitingNote<Figure> | undefined,
): Counted<Figure> {
  if (note?.build !== currentBuild) return unchanged(stored);
  const { changeIds, changedIds, figures } = note;
  const shown = replaceFigures(stored, new Set(changedIds), figures);
  return { stored, shown, pendingChanges: [], packedIds: changeIds };
}

/** Where one of them has gone since, all are laid over the figures again. */
export function withPackedChanges<Figure>(
  kept: Counted<Figure>,
  pendingChanges: readonly LocalPendingChange[],
): Counted<Figure> {
  if (!kept.packedIds) return kept;
  const { packedIds, ...last } = kept;
  const waiting = new Map(pendingChanges.map((change) => [change.id, change]));
  const known = packedIds.flatMap((id) => waiting.get(id) ?? []);
  return known.length === packedIds.length ? { ...last, pendingChanges: known } : unchanged(last.stored);
}
