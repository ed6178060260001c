// One price that is being changed: what was asked for shows at once and is stored behind it.
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { triggerErrorHaptic } from '../../ui/haptics';
import { useLatest } from '../../ui/use-latest';
import { type AskedEdit, isAheadOf, notStoredYet } from '../view-model/asked-edits';

export type PriceErrorKind = 'invalidInput' | 'saveFailed';

export interface PriceEditRequest {
  /** As the cart on screen has it. */
  unitPrice: number;
  /** Asked for, because a line is not drawn anew for what changes elsewhere in the cart. */
  shownCart: () => Pick<SaleDraft, 'updatedAt'> | null;
  /** Stores prices in the order in which they come; answers with the cart's new `updatedAt`. */
  onSave: (unitPrice: number) => Promise<number>;
  /** Told true while the price on screen can't be stored: nothing may be sold for it. */
  onBlockingChange: (isBlocking: boolean) => void;
}

interface AskedPrice extends AskedEdit {
  price: number;
}

export interface PriceEdit {
  shownPrice: number;
  text: string;
  errorKind: PriceErrorKind | null;
  isSaving: boolean;
  changeText: (text: string) => void;
  /** Counts from the price that was asked for last, also when that one is not on screen yet. */
  save: (priceFrom: (askedPrice: number) => number) => Promise<void>;
  showError: (kind: PriceErrorKind) => void;
  keepCurrent: () => void;
}

export function usePriceEdit({
  unitPrice,
  shownCart,
  onSave,
  onBlockingChange,
}: PriceEditRequest): PriceEdit {
  const [text, setText] = useState(String(unitPrice));
  const [asked, setAsked] = useState<AskedPrice>({ price: unitPrice, storedAt: 0 });
  const [errorKind, setErrorKind] = useState<PriceErrorKind | null>(null);
  const latestAsked = useRef(asked);
  const isMountedRef = useRef(false);
  const reportBlocking = useLatest(onBlockingChange);
  const storedPrice = useLatest(unitPrice);

  useEffect(() => {
    isMountedRef.current = true;
    return () => {
      isMountedRef.current = false;
      reportBlocking.current(false);
    };
  }, [reportBlocking]);

  function ask(next: AskedPrice) {
    latestAsked.current = next;
    setAsked(next);
  }

  const followCart = useEffectEvent((price: number) => {
    if (price === asked.price || isAheadOf(shownCart(), asked)) return;
    // It was set elsewhere.
    ask({ price, storedAt: 0 });
    setText(String(price));
    setErrorKind(null);
    onBlockingChange(false);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once a price is stored, the cart on screen may be newer already
  useEffect(() => followCart(unitPrice), [unitPrice, asked]);

  function showError(kind: PriceErrorKind) {
    setErrorKind(kind);
    reportBlocking.current(true);
    void triggerErrorHaptic();
  }

  async function save(priceFrom: (askedPrice: number) => number) {
    let price: number;
    try {
      price = priceFrom(latestAsked.current.price);
    } catch {
      return showError('invalidInput');
    }
    const asking = { price, storedAt: notStoredYet };
    ask(asking);
    setErrorKind(null);
    reportBlocking.current(false);
    const storedAt = await onSave(price).catch(() => null);
    // Another tap has followed, and its price is what counts.
    if (latestAsked.current !== asking || !isMountedRef.current) return;
    if (storedAt === null) {
      ask({ price: storedPrice.current, storedAt: 0 });
      showError('saveFailed');
    } else {
      ask({ price, storedAt });
      setText(String(price));
    }
  }

  return {
    shownPrice: asked.price,
    text,
    errorKind,
    isSaving: asked.storedAt === notStoredYet,
    save,
    showError,
    changeText(typed) {
      setText(typed);
      setErrorKind(null);
      reportBlocking.current(false);
    },
    keepCurrent() {
      setText(String(asked.price));
      setErrorKind(null);
      reportBlocking.current(false);
    },
  };
}
