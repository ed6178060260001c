import { useEffect } from 'react';
import { setSaleDraftLinePrice, setSaleDraftLineQuantity } from '../../accounting/drafts/draft-store';
import { forgetLineEdit, readUnstoredLineEdits, type UnstoredLineEdit } from './unstored-line-edits';

/** Stores what the page before this one had no time for. */
export function useUnstoredLineEdits(): void {
  useEffect(() => {
    for (const edit of readUnstoredLineEdits()) void storeLineEdit(edit);
  }, []);
}

async function storeLineEdit({ draftId, lineId, quantity, unitPrice }: UnstoredLineEdit): Promise<void> {
  try {
    if (quantity !== undefined) await setSaleDraftLineQuantity(draftId, lineId, quantity);
    if (unitPrice !== undefined) await setSaleDraftLinePrice(draftId, lineId, unitPrice);
  } catch {
    // The draft is gone or refuses the figure: there is nothing left to do for it.
  }
  forgetLineEdit(draftId, lineId, 'quantity');
  forgetLineEdit(draftId, lineId, 'unitPrice');
}
