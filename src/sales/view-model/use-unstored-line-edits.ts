import { useEffect, useState } from 'react';
import { setSaleDraftLinePrice, setSaleDraftLineQuantity } from '../../accounting/drafts/draft-store';
import { forgetLineEdit, readUnstoredLineEdits, type UnstoredLineEdit } from './unstored-line-edits';

/**
 * Stores what the page before this one had no time for. A draft is shown only afterwards: the older figures would pass
 * for the last ones, and the next tap would count from there.
 */
export async function storeUnstoredLineEdits(): Promise<void> {
  await Promise.all(readUnstoredLineEdits().map(storeLineEdit));
}

/** Whether the drafts can be read. */
export function useUnstoredLineEdits(): boolean {
  const [areStored, setStored] = useState(() => readUnstoredLineEdits().length === 0);
  useEffect(() => {
    if (!areStored) void storeUnstoredLineEdits().then(() => setStored(true));
  }, [areStored]);
  return areStored;
}

async function storeLineEdit({ draftId, lineId, quantity, unitPrice }: UnstoredLineEdit): Promise<void> {
  // Where the draft is gone or refuses a figure, there is nothing left to do for that one.
  await Promise.allSettled([
    quantity !== undefined && setSaleDraftLineQuantity(draftId, lineId, quantity),
    unitPrice !== undefined && setSaleDraftLinePrice(draftId, lineId, unitPrice),
  ]);
  forgetLineEdit(draftId, lineId, 'quantity');
  forgetLineEdit(draftId, lineId, 'unitPrice');
}
