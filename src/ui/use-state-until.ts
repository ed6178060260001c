import { type Dispatch, type SetStateAction, useState } from 'react';

/** State that falls back to its initial value whenever the mark changes. */
export function useStateUntil<Value>(mark: string, initial: Value): [Value, Dispatch<SetStateAction<Value>>] {
  const [value, setValue] = useState(initial);
  const [lastMark, setLastMark] = useState(mark);
  if (mark === lastMark) return [value, setValue];
  setLastMark(mark);
  setValue(initial);
  return [initial, setValue];
}
