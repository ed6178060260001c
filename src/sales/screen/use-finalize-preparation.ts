// The moment between the tap on the finalize button and the checkout, in which everything typed gets stored.
import { useMemo, useRef, useState } from 'react';

/** Pieces by sale type, customer, line id and price: all of it has to be on screen as it is stored. */
export type PiecesByLine = ReadonlyMap<string, number>;

interface Preparation {
  draftId: string;
  attemptId: number;
  /** Set once only the screen is awaited: what is stored, and what it is to show. */
  expected: PiecesByLine | null;
}

export interface FinalizePreparation {
  /** Null while nothing is being prepared. */
  current: Preparation | null;
  /** Answers the number of the attempt. */
  begin: (draftId: string) => number;
  isCurrent: (draftId: string, attemptId: number) => boolean;
  awaitScreen: (expected: PiecesByLine) => void;
  /** Ends the attempt, or without arguments whichever runs; false when it had ended already. */
  end: (draftId?: string, attemptId?: number) => boolean;
}

export function useFinalizePreparation(): FinalizePreparation {
  const [current, setCurrent] = useState<Preparation | null>(null);
  const currentRef = useRef<Preparation | null>(null);
  const attemptsRef = useRef(0);
  const operations = useMemo(() => {
    function set(next: Preparation | null) {
      currentRef.current = next;
      setCurrent(next);
    }
    function isCurrent(draftId: string, attemptId: number) {
      const running = currentRef.current;
      return running?.draftId === draftId && running.attemptId === attemptId;
    }
    return {
      isCurrent,
      begin(draftId: string) {
        attemptsRef.current += 1;
        set({ draftId, attemptId: attemptsRef.current, expected: null });
        return attemptsRef.current;
      },
      awaitScreen(expected: PiecesByLine) {
        if (currentRef.current) set({ ...currentRef.current, expected });
      },
      end(draftId?: string, attemptId?: number) {
        const running = currentRef.current;
        if (!running || !isCurrent(draftId ?? running.draftId, attemptId ?? running.attemptId)) return false;
        set(null);
        return true;
      },
    };
  }, []);
  return { current, ...operations };
}
