/** Asks the dialog on top to close as the Escape key would; it may refuse. False when none is open. */
export function closeTopmostModalDialog(): boolean {
  const dialog = [...document.querySelectorAll('[role="dialog"][aria-modal="true"]')].at(-1);
  dialog?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }));
  return dialog !== undefined;
}
