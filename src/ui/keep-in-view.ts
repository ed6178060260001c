// Keeps the field that is being typed into clear of the on-screen keyboard.

const margin = 18;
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
  const frames: number[] = [];
  const pass = () => frames.push(requestAnimationFrame(() => scrollIntoArea(area, target)));
  pass();
  const timers = laterPasses.map((delay) => window.setTimeout(pass, delay));
  return () => {
    for (const timer of timers) window.clearTimeout(timer);
    for (const frame of frames) cancelAnimationFrame(frame);
  };
}

function scrollIntoArea(area: HTMLElement, target: HTMLElement): void {
  if (!area.contains(target)) return;
  const visible = area.getBoundingClientRect();
  const box = target.getBoundingClientRect();
  const above = visible.top + margin - box.top;
  const below = box.bottom - (visible.bottom - margin);
  if (above > 0) area.scrollTop -= above;
  else if (below > 0) area.scrollTop += below;
}
