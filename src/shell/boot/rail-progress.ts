// How far the boot rail is filled. It never goes back while it is on screen, whatever the stages report.

const bootProgressCap = 94;
export const bootRailSlotCount = 10;
export const bootRailDoneProgress = 90;

export interface RailProgress {
  shownProgress: number;
  /** For each hung slot, how many garments of the same step are hung before it. */
  queuePositions: readonly number[];
}

export const emptyRail: RailProgress = { shownProgress: 0, queuePositions: [] };

export function clampBootProgress(value: number): number {
  return Math.min(Math.max(value, 0), bootProgressCap);
}

export function hungSlotCount(shownProgress: number): number {
  return Math.min(bootRailSlotCount, Math.floor(shownProgress / 10));
}

/** The same rail when nothing new was reached. */
export function advanceRail(rail: RailProgress, progressValue: number | undefined): RailProgress {
  const shownProgress = Math.max(rail.shownProgress, clampBootProgress(progressValue ?? 0));
  if (shownProgress === rail.shownProgress) return rail;
  const newlyHung = hungSlotCount(shownProgress) - rail.queuePositions.length;
  return { shownProgress, queuePositions: [...rail.queuePositions, ...Array(newlyHung).keys()] };
}
