// Where the light falls and where the card stands beside it, in pixels of the visible part of the page.

export interface ViewportSize {
  width: number;
  height: number;
}

export interface Box extends ViewportSize {
  top: number;
  left: number;
  right: number;
  bottom: number;
}

const spotlightPaddingPx = 8;
/** A control below this part of the screen has the card above it. */
const lowerPart = 0.55;

export function paddedSpotlightRect(target: Box | null, viewport: ViewportSize): Box | null {
  if (target === null || target.width <= 0 || target.height <= 0) return null;
  const top = Math.max(0, target.top - spotlightPaddingPx);
  const left = Math.max(0, target.left - spotlightPaddingPx);
  const right = Math.min(viewport.width, target.right + spotlightPaddingPx);
  const bottom = Math.min(viewport.height, target.bottom + spotlightPaddingPx);
  return {
    top,
    left,
    right,
    bottom,
    width: Math.max(0, right - left),
    height: Math.max(0, bottom - top),
  };
}

/** Four panels dim everything but the spotlight: above, at its left, at its right and below. */
export function spotlightOverlayPanels({ top, left, right, bottom, height }: Box, viewport: ViewportSize) {
  return [
    { top: 0, left: 0, right: 0, height: top },
    { top, left: 0, width: left, height },
    { top, left: right, right: 0, height },
    { top: bottom, left: 0, right: 0, bottom: 0, minHeight: Math.max(0, viewport.height - bottom) },
  ];
}

export function tourCardPlacement(
  spotlight: Box | null,
  viewport: ViewportSize,
): 'top' | 'bottom' | 'center' {
  if (spotlight === null) return 'center';
  const centreLine = spotlight.top + spotlight.height / 2;
  return centreLine > viewport.height * lowerPart ? 'top' : 'bottom';
}
