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

/** The field with its label and its error. */
const wholeOf = (field: Element) => field.closest('[data-field], label') ?? field;
const roomBelow = (field: Element) => (field.matches('[type="search"]') ? roomForFindings : margin);

/** How high an area has to be in which something is typed. */
export function heightNeededBy(field: Element): number {
  return margin + wholeOf(field).getBoundingClientRect().height + roomBelow(field);
}

/** Scrolls the whole field into the area, now and while the viewport settles; returns the cancel. */
export function keepInView(area: HTMLElement, field: HTMLElement): () => void {
  const target = area.contains(wholeOf(field)) ? wholeOf(field) : field;
  const roomUnder = isStuck(area, field) ? margin : roomBelow(field);
  const frames: number[] = [];
  const pass = () => frames.push(requestAnimationFrame(() => scrollIntoArea(area, target, roomUnder)));
  pass();
  const timers = laterPasses.map((delay) => window.setTimeout(pass, delay));
  return () => {
    for (const timer of timers) window.clearTimeout(timer);
    for (const frame of frames) cancelAnimationFrame(frame);
  };
}

function scrollIntoArea(area: HTMLElement, target: Element, roomUnder: number): void {
  if (!area.contains(target)) return;
  const visible = area.getBoundingClientRect();
  const box = target.getBoundingClientRect();
  const above = visible.top + margin - box.top;
  const below = box.bottom - (visible.bottom - roomUnder);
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
