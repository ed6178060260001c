import { expect, test, vi } from 'vitest';
import { posDatabase } from '../store/database';
import { testStore } from '../store/test-device';
import { renderInTest } from './render-in-test';
import { useLiveQuery } from './use-live-query';

const { stores } = posDatabase;
const nameNow = async () => (await stores.toCollection().first())?.name;

let shown: string | undefined;

function Probe() {
  shown = useLiveQuery(async () => {
    const name = await nameNow();
    for (let step = 0; step < 20; step += 1) await stores.count();
    return name;
  });
  return null;
}

test('a slow read shows what it has found although the table keeps changing', async () => {
  await stores.put(testStore({ name: '0' }));
  const view = renderInTest(<Probe />);
  await vi.waitFor(() => expect(shown).toBe('0'));

  let written = 0;
  const writing = window.setInterval(() => {
    written += 1;
    void stores.put(testStore({ name: String(written) }));
  }, 2);
  await vi.waitFor(() => expect(Number(shown)).toBeGreaterThan(0), { timeout: 2_000, interval: 1 });
  window.clearInterval(writing);
  await vi.waitFor(async () => expect(shown).toBe(await nameNow()));
  view.unmount();
  await stores.clear();
});
