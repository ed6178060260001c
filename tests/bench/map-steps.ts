import { goals, type Measured, newStep, type ScreenBench, slowDown, tapUntil } from './app-steps';

/** The warehouse map with twenty levels and 2,000 placed products. */
export async function measureMap({ context, address, runs, slowdown }: ScreenBench): Promise<Measured[]> {
  const steps = {
    map: newStep('opening the warehouse map', goals.first),
    level: newStep('another level of it', goals.again),
    cell: newStep('a tapped cell there', goals.letter),
  };
  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    await slowDown(page, slowdown);
    await page.goto(`${address}products`);
    await page.waitForTimeout(8_000);
    await page.locator('[data-tour="mobile-products-storage"]').click();
    const sheet = page.getByRole('dialog');
    await page.waitForTimeout(3_000);
    steps.map.times.push(await tapUntil(sheet.getByRole('tab').nth(1), '[data-map-cell="11:0"]'));
    await page.waitForTimeout(1_000);
    for (const level of [2, 3]) {
      const tab = sheet.getByRole('tab', { name: `Уровень ${level}`, exact: true });
      steps.level.times.push(await tapUntil(tab, '[role=tab][aria-selected=true]', `Уровень ${level}`));
      await page.waitForTimeout(500);
      for (const column of [1, 2]) {
        const cell = page.locator(`[data-map-cell="1:${column}"]`);
        steps.cell.times.push(await tapUntil(cell, `[data-map-cell="1:${column}"][aria-pressed=true]`));
        await page.waitForTimeout(500);
      }
    }
    await page.close();
  }
  return Object.values(steps);
}
