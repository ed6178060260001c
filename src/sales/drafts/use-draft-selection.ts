import { type RefObject, useCallback, useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import type { FinalizePreparation } from '../screen/use-finalize-preparation';

export interface DraftSelection {
  /** The draft that the screen's data are asked for. */
  requestedDraftId: string | null;
  /** The same, but known at once: after a wait it tells whether the seller is still there. */
  currentDraftId: RefObject<string | null>;
  select: (draftId: string | null) => void;
}

export function draftAskedFor(search: URLSearchParams): string | null {
  return search.get('draft');
}

/** Another screen may ask for a draft in the address; what is chosen here is not written there. */
export function useDraftSelection({ end }: Pick<FinalizePreparation, 'end'>): DraftSelection {
  const [searchParams] = useSearchParams();
  const [requestedDraftId, setRequestedDraftId] = useState(() => draftAskedFor(searchParams));
  const currentDraftId = useRef(requestedDraftId);
  const select = useCallback(
    (draftId: string | null) => {
      if (draftId !== currentDraftId.current) end();
      currentDraftId.current = draftId;
      setRequestedDraftId(draftId);
    },
    [end],
  );
  return { requestedDraftId, currentDraftId, select };
}
