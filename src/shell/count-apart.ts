// Hands the work to the thread that counts, and lets that rest while somebody waits for the phone.
import { whenPhoneIsKeptFree } from '../platform/idle';
import { untilPageWakes, whenPageSleeps } from '../platform/sleeping-page';
import type { CountingThread } from '../store/kept-states';
import type { CountingRequest } from './counting-thread';

/** Its code may hang in a poor network. */
const longestLoadMs = 5_000;

/** Half as long as a thread rests when it is told to. */
const restPulseMs = 500;

/** Before a thread that did not begin gets its next chance; doubled each time. */
let nextChanceMs = 10_000;

/** Nobody waits for the thread that only shows whether it begins. */
const trial: CountingRequest = { name: 'trial' };

let canBegin = true;

/** They run side by side, and while one is at work those behind it rest. */
const queues = { lookUps: newQueue(), awaited: newQueue(), others: newQueue() };
const inOrder = Object.values(queues);

interface Queue {
  lastTurn: Promise<unknown>;
  length: number;
}

function newQueue(): Queue {
  return { lastTurn: Promise.resolve(), length: 0 };
}

export const countingThread: CountingThread = {
  pack: async (name, isLast) => (await inTurn({ name }, isLast ? queues.others : queues.awaited)) === true,
  lookUp: (name, variants) => inTurn({ name, variants }, queues.lookUps),
};

/**
 * One at a time: they all wait for the same disk. Answers null where the phone has no such thread, or no room for the
 * figures.
 */
async function inTurn(request: CountingRequest, queue: Queue): Promise<unknown> {
  const turn = queue.lastTurn.then(() => (canBegin ? askThread(request, queue) : null)).catch(() => null);
  queue.lastTurn = turn;
  queue.length += 1;
  return turn.finally(() => {
    queue.length -= 1;
  });
}

function askThread(request: CountingRequest, queue: Queue): Promise<unknown> {
  return new Promise((resolve) => {
    const thread = new Worker(new URL('./counting-thread.ts', import.meta.url), { type: 'module' });
    const rest = () => thread.postMessage(null);
    const stopTelling = whenPhoneIsKeptFree(rest);
    const before = inOrder.slice(0, inOrder.indexOf(queue));
    const pulse = setInterval(() => before.some(({ length }) => length > 0) && rest(), restPulseMs);
    const end = (answer: unknown) => {
      clearTimeout(timer);
      clearInterval(pulse);
      stopTelling();
      stopListening();
      thread.terminate();
      resolve(answer);
    };
    // In a page that sleeps it stands still with what it reads, and every other page waits for that.
    const stopListening = whenPageSleeps(() => end(untilPageWakes?.then(() => askThread(request, queue))));
    // The next one would most likely fail as well.
    const giveUp = () => {
      if (canBegin || request === trial) {
        setTimeout(() => void askThread(trial, queues.others), nextChanceMs);
        nextChanceMs *= 2;
      }
      canBegin = false;
      end(null);
    };
    const timer = setTimeout(giveUp, longestLoadMs);
    thread.onmessage = ({ data }: MessageEvent<unknown>) => {
      if (data !== 'begun') return end(data);
      clearTimeout(timer);
      canBegin = true;
    };
    thread.onerror = giveUp;
    thread.postMessage(request);
  });
}
