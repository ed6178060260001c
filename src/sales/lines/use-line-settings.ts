// The price of a line and the pack size of its goods. Failures go back to the card, which shows them.
import { useRef, useState } from 'react';
import { setSaleDraftLinePrice } from '../../accounting/drafts/draft-store';
import { setVariantPiecesPerPack } from '../../inventory/variant-settings';
import type { PageMessages } from '../screen/use-page-messages';
import { forgetLineEdit, keepLineEdit } from '../view-model/unstored-line-edits';

export interface LineSettings {
  /** A price on screen can't be stored: nothing may be sold for it. */
  hasBlockingPriceEdits: boolean;
  /** Waits for the prices on their way; answers whether all of them were stored. */
  whenPricesStored: () => Promise<boolean>;
  setPriceEditBlocking: (lineId: string, isBlocking: boolean) => void;
  /** Answers with the draft's new `updatedAt`. */
  saveLineUnitPrice: (draftId: string, lineId: string, unitPrice: number) => Promise<number>;
  savePackSize: (variantId: string, piecesPerPack: number) => Promise<void>;
}

export function useLineSettings(messages: PageMessages): LineSettings {
  const [blockingLineIds, setBlockingLineIds] = useState<ReadonlySet<string>>(new Set());
  const latestPriceWrites = useRef(new Map<string, Promise<number>>());
  return {
    hasBlockingPriceEdits: blockingLineIds.size > 0,
    setPriceEditBlocking: (lineId, isBlocking) =>
      setBlockingLineIds((ids) => {
        if (ids.has(lineId) === isBlocking) return ids;
        const others = [...ids].filter((id) => id !== lineId);
        return new Set(isBlocking ? [...others, lineId] : others);
      }),
    async whenPricesStored() {
      const writes = await Promise.allSettled(latestPriceWrites.current.values());
      return writes.every(({ status }) => status === 'fulfilled');
    },
    async saveLineUnitPrice(draftId, lineId, unitPrice) {
      messages.clearPageFeedback();
      keepLineEdit(draftId, lineId, { unitPrice });
      const writes = latestPriceWrites.current;
      // The prices of one line are stored in the order of the taps.
      const earlier = writes.get(lineId)?.catch(() => undefined);
      const write = Promise.resolve(earlier).then(() => setSaleDraftLinePrice(draftId, lineId, unitPrice));
      writes.set(lineId, write);
      try {
        return await write;
      } finally {
        if (writes.get(lineId) === write) {
          writes.delete(lineId);
          forgetLineEdit(draftId, lineId, 'unitPrice');
        }
      }
    },
    savePackSize(variantId, piecesPerPack) {
      messages.clearPageFeedback();
      return setVariantPiecesPerPack(variantId, piecesPerPack);
    },
  };
}
