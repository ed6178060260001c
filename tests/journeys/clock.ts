// Whatever the hour is, a journey begins at ten in the evening in the shop: no day ends in the middle of it, and a phone
// that is two hours ahead is in the next one already.
import type { BrowserContext } from 'playwright';
import { msUntilTomorrow } from '../../src/domain/format/days';

/** Somebody puts a phone's clock right, or wrong, in the course of the day. */
export interface PhoneClock {
  aheadMs: number;
  aheadLaterMs: number;
  changesAt: number;
}

const rightClock: PhoneClock = { aheadMs: 0, aheadLaterMs: 0, changesAt: 0 };

const untilEveningMs = msUntilTomorrow(Date.now()) - 2 * 3_600_000;

export async function giveClock(context: BrowserContext, clock = rightClock): Promise<void> {
  await context.addInitScript(setClock, { ...clock, untilEveningMs });
}

function setClock({
  aheadMs,
  aheadLaterMs,
  changesAt,
  untilEveningMs,
}: PhoneClock & { untilEveningMs: number }): void {
  const RealDate = Date;
  const now = () => {
    const time = RealDate.now() + untilEveningMs;
    return time + (time < changesAt ? aheadMs : aheadLaterMs);
  };
  globalThis.Date = new Proxy(RealDate, {
    construct: (target, values) => Reflect.construct(target, values.length > 0 ? values : [now()]),
    get: (target, name) => (name === 'now' ? now : Reflect.get(target, name)),
  });
}

// The server runs in this process.
setClock({ ...rightClock, untilEveningMs });
