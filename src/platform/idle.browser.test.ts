import { expect, test } from 'vitest';
import { untilHandsRest, waitMs } from './idle';

test('what would hold up a tap waits until nobody has tapped for a while', async () => {
  let hasRested = false;
  const resting = untilHandsRest(300).then(() => {
    hasRested = true;
  });
  for (let tap = 0; tap < 5; tap += 1) {
    await waitMs(100);
    document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  }
  expect(hasRested).toBe(false);
  await resting;
});
