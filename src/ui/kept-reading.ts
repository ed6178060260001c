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
        const reading: Subscription = liveQuery(async () => {
          current = undefined;
          // Not before this one begins: a reading that is called off sooner never ends.
          following?.unsubscribe();
          // Asked once more because something has changed: what was read is of no more use.
          if (following === reading) {
            following = undefined;
            return undefined;
          }
          following = reading;
          const result = read();
          result.then(resolve, reject);
          return result;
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
