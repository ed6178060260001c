import { useLiveQuery as useDexieLiveQuery } from 'dexie-react-hooks';
import { useMemo, useState } from 'react';
import { isSameData } from '../domain/while-same-rows';
import { untilIdle, waitMs, whenIdle } from '../platform/idle';
import { keepZone } from '../platform/query-zone';

let readsUnderWay = 0;
const lookEveryMs = 100;

/**
 * For what can wait until the screen shows its data, at the latest for the given time; the answer calls it off. What one
 * read finds often leads to the next, so a single quiet moment is not the end.
 */
export function whenScreenIsRead(work: () => void, latestMs: number): () => void {
  const latest = performance.now() + latestMs;
  let wasQuiet = false;
  const timer = window.setInterval(() => {
    const isQuiet = readsUnderWay === 0;
    if ((isQuiet && wasQuiet) || performance.now() >= latest) {
      window.clearInterval(timer);
      work();
    }
    wasQuiet = isQuiet;
  }, lookEveryMs);
  return () => window.clearInterval(timer);
}

/** For work that nobody waits for: a screen that is being opened goes before it. */
export function untilScreenIsRead(latestMs = 10_000): Promise<void> {
  return new Promise((resume) => {
    whenScreenIsRead(() => whenIdle(resume, latestMs), latestMs);
  });
}

/** Between two steps of such work. */
export function untilNobodyReads(): Promise<void> {
  return readsUnderWay > 0 ? untilScreenIsRead() : untilIdle(1_000);
}

/**
 * Reads again whenever a table changes that the last read has touched. The database library only follows a reader
 * past its first wait when it is handed an async function, which every reader is here.
 *
 * It also begins anew with every change, and drops what the read before has found. While a long queue goes to the
 * server something always changes, so here each read ends and shows its result before the next one begins.
 *
 * With other dependencies the last result stays until the new one is there: a reader of a period or a customer hands on
 * which it was where a view must not mix them up. A read that fails is thrown while drawing.
 *
 * A read that finds the same as the one before changes nothing: views rest on the very objects, and would draw anew. After
 * other dependencies it does, as a view may look for the object that it has asked with.
 *
 * What takes long to work out can wait for the last of several changes: it is read again once `restMs` have passed
 * without another one.
 */
export function useLiveQuery<Result>(
  read: () => Result | Promise<Result>,
  dependencies?: readonly unknown[],
): Result | undefined;
export function useLiveQuery<Result, Initial>(
  read: () => Result | Promise<Result>,
  dependencies: readonly unknown[],
  beforeFirstResult: Initial,
  restMs?: number,
): Result | Initial;
export function useLiveQuery<Result>(
  read: () => Result | Promise<Result>,
  dependencies: readonly unknown[] = [],
  beforeFirstResult?: unknown,
  restMs = 0,
): unknown {
  const [result, setResult] = useState<Shown>({ value: beforeFirstResult });
  const [latest] = useState<{ reads: object | null }>({ reads: null });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a reader of something else waits for nothing.
  const reads = useMemo(() => ({ begun: 0, current: Promise.resolve() }), dependencies);
  useDexieLiveQuery(async () => {
    latest.reads = reads;
    reads.begun += 1;
    const number = reads.begun;
    if (number > 1 && restMs > 0) await keepZone(waitMs(restMs));
    await keepZone(reads.current);
    // The one that has come after this waits as well, and reads the same.
    if (number < reads.begun) return;
    let end = () => {};
    reads.current = new Promise((resolve) => {
      end = resolve;
    });
    readsUnderWay += 1;
    try {
      const value = await read();
      if (latest.reads === reads)
        setResult((last) => (saysTheSame(last, value, reads) ? last : { value, reads }));
    } finally {
      readsUnderWay -= 1;
      end();
    }
  }, [...dependencies]);
  return result.value;
}

/** What is shown, and the dependencies it was read for; none before the first read. */
interface Shown {
  value: unknown;
  reads?: object;
}

function saysTheSame({ value: shown, reads: shownReads }: Shown, value: unknown, reads: object): boolean {
  return shown === value || ((shownReads ?? reads) === reads && isSameData(shown, value));
}
