import { liveQuery, type Subscription } from 'dexie';

/** What a screen shows first, read before it is opened: so it is drawn once, and not again when its data arrive. */
export interface KeptReading<Result> {
  renew: () => Promise<Result>;
  /** Undefined as soon as anything has changed that it was read from, here or in another window. */
  current: () => Result | undefined;
}

export function keptReading<Result>(read: () => Promise<Result>): KeptReading<Result> {
  let current: Result | undefined;
  let following: Subscription | undefined;
  return {
    renew: () =>
      new Promise((resolve, reject) => {
        following?.unsubscribe();
        let reading: Promise<Result> | undefined;
        following = liveQuery(async () => {
          current = undefined;
          // Asked once more because something has changed.
          if (reading) return undefined;
          reading = read();
          reading.then(resolve, reject);
          return reading;
        }).subscribe(
          (result) => {
            current = result;
          },
          () => undefined,
        );
      }),
    current: () => current,
  };
}
