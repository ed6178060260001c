let runs = 0;

/** The module anew, with nothing in memory, as after a start of the app. */
export function startNewRun(): Promise<typeof import('./kept-states')> {
  runs += 1;
  const address = `./kept-states?run=${runs}`;
  return import(/* @vite-ignore */ address);
}
