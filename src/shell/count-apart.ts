import { whenPhoneIsKeptFree } from '../platform/idle';
import type { CountingThread } from '../store/kept-states';
import type { CountingRequest } from './counting-thread';

/** Its code may hang in a poor network. */
const longestLoadMs = 5_000;

/** Half as long as a thread rests when it is told to. */
const restPulseMs = 500;

let canBegin = true;
const lastTurns = new Map<boolean, Promise<unknown>>();
let awaitedCount = 0;

export const countingThread: CountingThread = {
  pack: async (name, isAwaited) => (await inTurn({ name }, isAwaited)) === true,
  lookUp: (name, goods) => inTurn({ name, goods }, true),
};

/**
 * One at a time: they all wait for the same disk. While a screen waits for one, those that none waits for rest. Answers
 * null where the phone has no such thread, or no room for the figures.
 */
async function inTurn(request: CountingRequest, isAwaited: boolean): Promise<unknown> {
  const last = lastTurns.get(isAwaited) ?? Promise.resolve();
  const turn = last.then(() => (canBegin ? askThread(request, isAwaited) : null)).catch(() => null);
  lastTurns.set(isAwaited, turn);
  awaitedCount += isAwaited ? 1 : 0;
  return turn.finally(() => {
    awaitedCount -= isAwaited ? 1 : 0;
  });
}

function askThread(request: CountingRequest, isAwaited: boolean): Promise<unknown> {
  return new Promise((resolve) => {
    const thread = new Worker(new URL('./counting-thread.ts', import.meta.url), { type: 'module' });
    const rest = () => thread.postMessage(null);
    const stopTelling = whenPhoneIsKeptFree(rest);
    const pulse = setInterval(() => !isAwaited && awaitedCount > 0 && rest(), restPulseMs);
    const end = (answer: unknown) => {
      clearTimeout(timer);
      clearInterval(pulse);
      stopTelling();
      thread.terminate();
      resolve(answer);
    };
    // The next one would fail as well.
    const giveUp = () => {
      canBegin = false;
      end(null);
    };
    const timer = setTimeout(giveUp, longestLoadMs);
    thread.onmessage = ({ data }: MessageEvent<unknown>) =>
      data === 'begun' ? clearTimeout(timer) : end(data);
    thread.onerror = giveUp;
    thread.postMessage(request);
  });
}
