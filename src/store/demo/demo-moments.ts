import { type DayKey, toDayKey } from '../../domain/format/days';

const minute = 60_000;
const hour = 60 * minute;

/** When things happened in the demo shop, counted back from the moment of seeding. */
export interface DemoMoments {
  now: number;
  today: DayKey;
  twoDaysAgo: number;
  yesterday: number;
  wholesaleSale: number;
  wholesalePayment: number;
  openDraft: number;
  retailSale: number;
}

export function demoMoments(now: number): DemoMoments {
  return {
    now,
    today: toDayKey(now),
    twoDaysAgo: now - 48 * hour,
    yesterday: now - 24 * hour,
    wholesaleSale: now - 3 * hour,
    wholesalePayment: now - 90 * minute,
    openDraft: now - 40 * minute,
    retailSale: now - 20 * minute,
  };
}
