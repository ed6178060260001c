// Keeps the field that is being typed into clear of the on-screen keyboard.

const margin = 18;
/** Of what a search finds, which stands under its field. */
const roomForFindings = 160;
/** The keyboard slides up for a while after the focus, so one look is not enough. */
const laterPasses = [80, 180];

export function isTextField(element: unknown): element is HTMLElement {
  return (
    element instanceof HTMLElement &&
    (element.matches('input, textarea, select') || element.isContentEditable)
  );
}

/** Scrolls the field with its label and its error into the area, now and while the viewport settles; returns the cancel. */
export function keepInView(area: HTMLElement, field: HTMLElement): () => void {
  const whole = field.closest<HTMLElement>('[data-field], label');
  const target = whole !== null && area.contains(whole) ? whole : field;
  const roomBelow = field.matches('[type="search"]') && !isStuck(area, field) ? roomForFindings : margin;
  const frames: number[] = [];
  const pass = () => frames.push(requestAnimationFrame(() => scrollIntoArea(area, target, roomBelow)));
  pass();
  const timers = laterPasses.map((delay) => window.setTimeout(pass, delay));
  return () => {
    for (const timer of timers) window.clearTimeout(timer);
    for (const frame of frames) cancelAnimationFrame(frame);
  };
}

function scrollIntoArea(area: HTMLElement, target: HTMLElement, roomBelow: number): void {
  if (!area.contains(target)) return;
  const visible = area.getBoundingClientRect();
  const box = target.getBoundingClientRect();
  const above = visible.top + margin - box.top;
  const below = box.bottom - (visible.bottom - roomBelow);
  if (above > 0) area.scrollTop -= above;
  else if (below > 0) area.scrollTop += Math.min(below, -above);
}

/** Whether the area can scroll as it likes without the field moving. */
function isStuck(area: HTMLElement, field: HTMLElement): boolean {
  for (let around = field.parentElement; around !== null && around !== area; around = around.parentElement) {
    if (getComputedStyle(around).position === 'sticky') return true;
  }
  return false;
}
