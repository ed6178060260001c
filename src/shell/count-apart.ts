/** Answers false where the phone has no room for it, or no such thread. */
export function countApart(name: string): Promise<boolean> {
  return new Promise((resolve) => {
    const thread = new Worker(new URL('./counting-thread.ts', import.meta.url), { type: 'module' });
    const end = (isCounted: boolean) => {
      thread.terminate();
      resolve(isCounted);
    };
    thread.onmessage = ({ data: isCounted }: MessageEvent<boolean>) => end(isCounted);
    thread.onerror = () => end(false);
    thread.postMessage(name);
  });
}
