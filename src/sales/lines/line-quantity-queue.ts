// Quick taps on a quantity: each counts, in the order of the taps, and is stored before the next one.
import type { QuantityChange } from './LineCard';

export interface QuantityStore {
  read: (draftId: string, lineId: string) => Promise<number>;
  /** Answers with the draft's new `updatedAt`. */
  write: (draftId: string, lineId: string, quantity: number) => Promise<number>;
}

export interface QueuedQuantityChange {
  draftId: string;
  /** The quantity that the line will have. */
  aim: Promise<number>;
  /** The `updatedAt` of the draft that has the quantity, 0 where it had it before. Fails when it was not stored. */
  completion: Promise<number>;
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

      async function write(earlier: Promise<number> = Promise.resolve(0)): Promise<number> {
        const [from, to, storedAt] = await Promise.all([start, aim, earlier.catch(() => null)]);
        // Behind a failed write the stored quantity is an older one, so this write carries both changes.
        return to === from && storedAt !== null ? storedAt : store.write(draftId, lineId, to);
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
