/** A ref for what appears below the fold, where the user would not see it. */
export function showWhole(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}
