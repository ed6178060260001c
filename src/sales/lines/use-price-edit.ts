// One price that is being changed: what was asked for shows at once and is stored behind it.
import { useEffect, useRef, useState } from 'react';
import { triggerErrorHaptic } from '../../ui/haptics';
import { useLatest } from '../../ui/use-latest';

/** So long a busy phone may take to show what is stored. */
const longestLagMs = 2_000;

export type PriceErrorKind = 'invalidInput' | 'saveFailed';

export interface PriceEditRequest {
  /** The stored price. */
  unitPrice: number;
  /** Stores prices in the order in which they come; fails when this one was not stored. */
  onSave: (unitPrice: number) => Promise<void>;
  /** Told true while the price on screen can't be stored: nothing may be sold for it. */
  onBlockingChange: (isBlocking: boolean) => void;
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

export function usePriceEdit({ unitPrice, onSave, onBlockingChange }: PriceEditRequest): PriceEdit {
  const [text, setText] = useState(String(unitPrice));
  const [askedPrice, setAskedPrice] = useState<number | null>(null);
  const [errorKind, setErrorKind] = useState<PriceErrorKind | null>(null);
  const [isSaving, setSaving] = useState(false);
  const askedRef = useRef(unitPrice);
  /** What was asked for and has yet to pass over the screen: with «+», «+», «−» one price comes twice. */
  const stepsRef = useRef<number[]>([]);
  const latestSave = useRef<Promise<void> | null>(null);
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

  useEffect(() => {
    if (latestSave.current !== null) return;
    const step = stepsRef.current.indexOf(unitPrice);
    if (step < 0) return settle(unitPrice);
    // On a busy phone the screen still passes through the earlier steps when the last one is stored.
    stepsRef.current = stepsRef.current.slice(step + 1);
    const asked = askedRef.current;
    if (unitPrice === asked) return;
    // One that stays was set elsewhere.
    const timer = window.setTimeout(() => {
      if (latestSave.current === null && askedRef.current === asked) settle(unitPrice);
    }, longestLagMs);
    return () => window.clearTimeout(timer);

    function settle(price: number) {
      askedRef.current = price;
      stepsRef.current = [];
      setText(String(price));
      setAskedPrice(null);
      setErrorKind(null);
      reportBlocking.current(false);
    }
  }, [unitPrice, reportBlocking]);

  function showError(kind: PriceErrorKind) {
    setErrorKind(kind);
    reportBlocking.current(true);
    void triggerErrorHaptic();
  }

  async function save(priceFrom: (askedPrice: number) => number) {
    let price: number;
    try {
      price = priceFrom(askedRef.current);
    } catch {
      return showError('invalidInput');
    }
    askedRef.current = price;
    stepsRef.current.push(price);
    setAskedPrice(price);
    setErrorKind(null);
    setSaving(true);
    reportBlocking.current(false);
    const saving = onSave(price);
    latestSave.current = saving;
    const isStored = await saving.then(
      () => true,
      () => false,
    );
    // Another tap has followed, and its price is what counts.
    if (latestSave.current !== saving) return;
    latestSave.current = null;
    if (!isMountedRef.current) return;
    setSaving(false);
    if (isStored) {
      setText(String(price));
    } else {
      askedRef.current = storedPrice.current;
      stepsRef.current = [];
      setAskedPrice(null);
      showError('saveFailed');
    }
  }

  return {
    shownPrice: askedPrice ?? unitPrice,
    text,
    errorKind,
    isSaving,
    save,
    showError,
    changeText(typed) {
      setText(typed);
      setErrorKind(null);
      reportBlocking.current(false);
    },
    keepCurrent() {
      setText(String(unitPrice));
      setErrorKind(null);
      reportBlocking.current(false);
    },
  };
}
