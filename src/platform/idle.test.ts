import { expect, test } from 'vitest';
import { keepPhoneFree, pauseBehindScreen } from './idle';

test('work behind the screen goes on, also while somebody saves again and again', async () => {
  keepPhoneFree();
  const saving = setInterval(keepPhoneFree, 100);
  const begun = performance.now();
  await pauseBehindScreen();
  clearInterval(saving);
  expect(performance.now() - begun).toBeGreaterThan(900);
}, 5_000);
