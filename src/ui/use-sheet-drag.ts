// Pulling a sheet down by its header: it follows the finger, and far or fast enough closes it.
import { type PointerEvent, type RefObject, useRef } from 'react';

const dragStart = 6;
const farEnough = 120;
const farEnoughWhenFast = 40;
const fastPxPerMs = 0.6;
const noDrag = 'button, a, input, select, textarea, [data-sheet-no-drag]';

interface Drag {
  pointerId: number;
  startY: number;
  lastY: number;
  lastTime: number;
  speed: number;
  distance: number;
  moved: boolean;
}

interface SheetDragOptions {
  sheetRef: RefObject<HTMLElement | null>;
  isClosing: () => boolean;
  requestClose: () => boolean;
}

export function useSheetDrag({ sheetRef, isClosing, requestClose }: SheetDragOptions) {
  const dragRef = useRef<Drag | null>(null);

  function start(event: PointerEvent<HTMLElement>) {
    const isOnControl = event.target instanceof Element && event.target.closest(noDrag) !== null;
    if (event.button !== 0 || !event.isPrimary || isClosing() || isOnControl) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    dragRef.current = {
      pointerId: event.pointerId,
      startY: event.clientY,
      lastY: event.clientY,
      lastTime: event.timeStamp,
      speed: 0,
      distance: 0,
      moved: false,
    };
  }

  function move(event: PointerEvent<HTMLElement>) {
    const drag = dragRef.current;
    const sheet = sheetRef.current;
    if (drag === null || sheet === null || drag.pointerId !== event.pointerId) return;
    const elapsed = event.timeStamp - drag.lastTime;
    if (elapsed > 0) drag.speed = (event.clientY - drag.lastY) / elapsed;
    drag.lastY = event.clientY;
    drag.lastTime = event.timeStamp;
    drag.distance = Math.max(event.clientY - drag.startY, 0);
    drag.moved ||= drag.distance >= dragStart;
    if (!drag.moved) return;
    sheet.style.transition = 'none';
    sheet.style.translate = `0 ${drag.distance}px`;
  }

  function end(event: PointerEvent<HTMLElement>) {
    const drag = dragRef.current;
    const sheet = sheetRef.current;
    if (drag === null || sheet === null || drag.pointerId !== event.pointerId) return;
    dragRef.current = null;
    if (event.currentTarget.hasPointerCapture(event.pointerId)) {
      event.currentTarget.releasePointerCapture(event.pointerId);
    }
    if (!drag.moved) return;
    const isFarEnough =
      drag.distance > farEnough || (drag.distance > farEnoughWhenFast && drag.speed > fastPxPerMs);
    const closes = event.type === 'pointerup' && isFarEnough && requestClose();
    sheet.style.transition = '';
    sheet.style.translate = closes ? '0 100%' : '';
  }

  return { onPointerDown: start, onPointerMove: move, onPointerUp: end, onPointerCancel: end };
}
