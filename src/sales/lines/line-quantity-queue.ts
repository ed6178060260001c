// Quick taps on a quantity: each counts, in the order of the taps, and is stored before the next one.
import type { QuantityChange } from './LineCard';

export interface QuantityStore {
  read: (draftId: string, lineId: string) => Promise<number>;
  write: (draftId: string, lineId: string, quantity: number) => Promise<void>;
}

export interface QueuedQuantityChange {
  draftId: string;
  /** The quantity that the line will have. */
  aim: Promise<number>;
  /** Fails when the quantity was not stored. */
  completion: Promise<void>;
  /** No later tap on the same line has followed. */
  isLatest: () => boolean;
}

export interface QuantityQueue {
  enqueue: (draftId: string, lineId: string, change: QuantityChange) => QueuedQuantityChange;
  /** Settles once nothing of the draft is queued any more, also what is queued meanwhile. */
  whenIdle: (draftId: string) => Promise<void>;
}

export function createQuantityQueue(store: QuantityStore): QuantityQueue {
  const latestChanges = new Map<string, QueuedQuantityChange>();

  return {
    enqueue(draftId, lineId, change) {
      const key = quantityKey(draftId, lineId);
      const previous = latestChanges.get(key);
      const start = previous?.aim ?? store.read(draftId, lineId);
      const aim = start.then(change);
      const queued: QueuedQuantityChange = {
        draftId,
        aim,
        completion: write(previous?.completion),
        isLatest: () => latestChanges.get(key) === queued,
      };
      latestChanges.set(key, queued);
      const forget = () => {
        if (queued.isLatest()) latestChanges.delete(key);
      };
      // Runs after whoever waits for the completion has looked whether this was the latest change.
      queued.completion.then(
        () => queueMicrotask(forget),
        () => queueMicrotask(forget),
      );
      return queued;

      async function write(earlier: Promise<void> | undefined): Promise<void> {
        const [from, to, isStartStored] = await Promise.all([start, aim, succeeds(earlier)]);
        // Behind a failed write the stored quantity is an older one, so this write carries both changes.
        if (to !== from || !isStartStored) await store.write(draftId, lineId, to);
      }
    },
    async whenIdle(draftId) {
      for (;;) {
        const running = [...latestChanges.values()].filter((change) => change.draftId === draftId);
        if (running.length === 0) return;
        await Promise.allSettled(running.map(({ completion }) => completion));
      }
    },
  };
}

export const quantityKey = (draftId: string, lineId: string) => `${draftId}:${lineId}`;

function succeeds(work: Promise<void> | undefined): Promise<boolean> {
  return (
    work?.then(
      () => true,
      () => false,
    ) ?? Promise.resolve(true)
  );
}
