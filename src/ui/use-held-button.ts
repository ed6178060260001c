import { type ComponentProps, type PointerEvent, useEffect, useRef } from 'react';
import { useLatest } from './use-latest';

/** Ahead of the phone's own long press, after which letting go is no tap any more. */
const firstRepeatMs = 350;
/** Longer than the next ones, for those whose tap was only slow. */
const secondRepeatMs = 300;
const nextRepeatMs = 150;

type HeldButtonProps = Pick<
  ComponentProps<'button'>,
  'onClick' | 'onPointerDown' | 'onPointerUp' | 'onPointerLeave' | 'onPointerCancel' | 'onKeyDown' | 'onKeyUp'
>;

/**
 * A tap acts once, and whoever keeps the button pressed goes on acting until he lets go, scrolls or slips off it.
 * The long press itself is left alone: phones vibrate as soon as a page answers to it.
 */
export function useHeldButton(act: () => void): HeldButtonProps {
  const latestAct = useLatest(act);
  const timer = useRef(0);
  /** Letting go after that is not one more tap. */
  const hasRepeated = useRef(false);
  const stop = () => window.clearTimeout(timer.current);
  useEffect(() => () => window.clearTimeout(timer.current), []);

  function hold(button: HTMLButtonElement, isStillHeld: () => boolean) {
    const repeatAfter = (waitMs: number, nextWaitMs: number) => {
      timer.current = window.setTimeout(() => {
        if (button.disabled || !isStillHeld()) return;
        hasRepeated.current = true;
        latestAct.current();
        repeatAfter(nextWaitMs, nextRepeatMs);
      }, waitMs);
    };
    stop();
    hasRepeated.current = false;
    repeatAfter(firstRepeatMs, secondRepeatMs);
  }

  return {
    onClick() {
      if (!hasRepeated.current) act();
      hasRepeated.current = false;
    },
    onPointerDown({ button, clientX, clientY, currentTarget, pointerId }: PointerEvent<HTMLButtonElement>) {
      if (button !== 0) return;
      // A finger would else belong to the button until it is lifted, wherever it goes.
      if (currentTarget.hasPointerCapture(pointerId)) currentTarget.releasePointerCapture(pointerId);
      hold(currentTarget, () => currentTarget.contains(document.elementFromPoint(clientX, clientY)));
    },
    onPointerUp: stop,
    onPointerLeave: stop,
    onPointerCancel: stop,
    onKeyDown(event) {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      // Each keyboard repeats at a pace of its own, and the space bar not at all.
      if (event.repeat) return event.preventDefault();
      const button = event.currentTarget;
      hold(button, () => document.activeElement === button);
    },
    onKeyUp(event) {
      stop();
      if (hasRepeated.current) event.preventDefault();
      hasRepeated.current = false;
    },
  };
}
