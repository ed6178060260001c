/** The screen stays on until the answer is called, where the browser can keep it on. */
export function keepScreenAwake(): () => void {
  const { wakeLock } = navigator as Partial<Navigator>;
  const lock = wakeLock?.request('screen');
  // Refused on a low battery, and given up by the browser itself when the page is hidden.
  lock?.catch(() => undefined);
  return () => {
    lock?.then((held) => held.release()).catch(() => undefined);
  };
}
