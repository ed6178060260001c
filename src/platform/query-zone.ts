import { Dexie } from 'dexie';

/** A live query only sees the reads that follow on promises of the database library. */
export function keepZone<Result>(promise: Promise<Result>): PromiseLike<Result> {
  return new Dexie.Promise<Result>((resolve, reject) => {
    promise.then(resolve, reject);
  });
}
