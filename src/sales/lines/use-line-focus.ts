// Brings a line before the seller's eyes: the one that he just added, restored or has to look at.
import { useCallback, useEffect, useRef } from 'react';
import { focusWithoutScroll } from '../../ui/focus';
import type { SaleViewLine } from '../view-model/view-model-types';

export interface LineFocus {
  /** Keeps the card of a line. */
  keepCard: (lineId: string, card: HTMLElement | null) => void;
  focusLine: (lineId: string) => void;
  /** As soon as such a line stands on screen. */
  focusLineOnceShown: (isWanted: (line: SaleViewLine) => boolean) => void;
  forgetWantedLine: () => void;
}

export function useLineFocus(lines: readonly SaleViewLine[]): LineFocus {
  const cardsRef = useRef(new Map<string, HTMLElement>());
  const wantedRef = useRef<((line: SaleViewLine) => boolean) | null>(null);

  const focusLine = useCallback((lineId: string) => {
    const card = cardsRef.current.get(lineId);
    if (!card) return;
    const isStill = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
    card.scrollIntoView({ block: 'start', behavior: isStill ? 'instant' : 'smooth' });
    focusWithoutScroll(card);
  }, []);

  useEffect(() => {
    const line = wantedRef.current && lines.find(wantedRef.current);
    if (!line) return;
    wantedRef.current = null;
    // A sheet that closes in the same moment gives the focus back first.
    requestAnimationFrame(() => focusLine(line.id));
  });

  return {
    focusLine,
    keepCard: useCallback((lineId, card) => {
      if (card) cardsRef.current.set(lineId, card);
      else cardsRef.current.delete(lineId);
    }, []),
    focusLineOnceShown: useCallback((isWanted) => {
      wantedRef.current = isWanted;
    }, []),
    forgetWantedLine: useCallback(() => {
      wantedRef.current = null;
    }, []),
  };
}
