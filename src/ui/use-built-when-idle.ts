import { useEffect, useState } from 'react';
import { whenIdle } from '../platform/idle';

/**
 * For what takes long to work out: it waits for a moment in which nobody taps, at the latest for the given time, and
 * until then the last result stays. What fails is thrown while drawing, like a read that fails.
 */
export function useBuiltWhenIdle<Input, Result>(
  input: Input | null,
  build: (input: Input) => Promise<Result>,
  latestMs: number,
): Result | null {
  const [result, setResult] = useState<Result | null>(null);
  useEffect(() => {
    if (input === null) return setResult(null);
    let isNewest = true;
    const show = (update: () => Result) => isNewest && setResult(update);
    const cancel = whenIdle(() => {
      build(input).then(
        (built) => show(() => built),
        (error: unknown) =>
          show(() => {
            throw error;
          }),
      );
    }, latestMs);
    return () => {
      isNewest = false;
      cancel();
    };
  }, [input, build, latestMs]);
  return result;
}
