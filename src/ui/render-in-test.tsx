// Mounts a view for a browser test, as the app does: with languages and notices around it.
import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { LocaleProvider } from './LocaleProvider';
import './theme.css';
import { ToastProvider } from './toasts';

export interface RenderedView {
  rerender: (view: ReactNode) => void;
  unmount: () => void;
}

export function renderInTest(view: ReactNode): RenderedView {
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  const rerender = (next: ReactNode) =>
    flushSync(() =>
      root.render(
        <LocaleProvider surface="mobile">
          <ToastProvider>{next}</ToastProvider>
        </LocaleProvider>,
      ),
    );
  rerender(view);
  return {
    rerender,
    unmount: () => {
      flushSync(() => root.unmount());
      container.remove();
    },
  };
}

export interface DragStep {
  x?: number;
  y?: number;
  /** Pause before this step; the speed of a drag counts. */
  afterMs?: number;
}

/** Presses at the element's place, goes through the steps (measured from there) and lets go or is cancelled. */
export async function dragInTest(
  element: Element,
  steps: readonly DragStep[],
  end: 'pointerup' | 'pointercancel' = 'pointerup',
): Promise<void> {
  const at = ({ x = 0, y = 0 }: DragStep) => ({
    bubbles: true,
    isPrimary: true,
    pointerId: 1,
    clientX: 100 + x,
    clientY: 100 + y,
  });
  element.dispatchEvent(new PointerEvent('pointerdown', at({})));
  for (const step of steps) {
    await new Promise((resolve) => setTimeout(resolve, step.afterMs ?? 20));
    element.dispatchEvent(new PointerEvent('pointermove', at(step)));
  }
  element.dispatchEvent(new PointerEvent(end, at(steps.at(-1) ?? {})));
}
