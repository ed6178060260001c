import { whenPhoneIsKeptFree } from '../platform/idle';

/** Its code may hang in a poor network. */
const longestLoadMs = 5_000;

let canBegin = true;
let lastTurn: Promise<unknown> = Promise.resolve();

/** One at a time: they all wait for the same disk. Answers false where the phone has no such thread, or no room for it. */
export function countApart(name: string): Promise<boolean> {
  const turn = lastTurn.then(() => canBegin && countInThread(name)).catch(() => false);
  lastTurn = turn;
  return turn;
}

function countInThread(name: string): Promise<boolean> {
  return new Promise((resolve) => {
    const thread = new Worker(new URL('./counting-thread.ts', import.meta.url), { type: 'module' });
    const stopTelling = whenPhoneIsKeptFree(() => thread.postMessage(null));
    const end = (isCounted: boolean) => {
      clearTimeout(timer);
      stopTelling();
      thread.terminate();
      resolve(isCounted);
    };
    // The next one would fail as well.
    const giveUp = () => {
      canBegin = false;
      end(false);
    };
    const timer = setTimeout(giveUp, longestLoadMs);
    thread.onmessage = ({ data }: MessageEvent<'begun' | boolean>) =>
      data === 'begun' ? clearTimeout(timer) : end(data);
    thread.onerror = giveUp;
    thread.postMessage(name);
  });
}
