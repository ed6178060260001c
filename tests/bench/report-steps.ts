import type { Page } from 'playwright';
import { type Measured, newStep, type StepOptions, slowDown, tapUntil } from './app-steps';

/** The sign is what only this period's report says: every day of a month, and how many sales an average is of. */
const periodsOf = (thousandSales: number) => [
  { name: 'a month', mode: '30 дней', sign: 'Продажи по дням', goal: 1_000 },
  { name: 'all years', mode: 'Все время', sign: `по ${thousandSales}\u00a00`, goal: 3_000 },
];

/** From the tap that asks for a period to its figures. */
export async function measureReports({
  context,
  address,
  runs,
  slowdown,
  thousandSales,
}: StepOptions): Promise<Measured[]> {
  const measured: Measured[] = [];
  for (const period of periodsOf(thousandSales)) {
    const first = newStep(`the report of ${period.name}, first time`, period.goal);
    const again = newStep(`the report of ${period.name} again`, period.goal / 2);
    for (let run = 0; run < runs; run += 1) {
      const page = await context.newPage();
      await slowDown(page, slowdown);
      await page.goto(`${address}settings`);
      await page.waitForTimeout(4_000);
      for (const step of [first, again]) {
        step.times.push(await askForPeriod(page, period));
        await page.waitForTimeout(3_000);
        await page.getByRole('button', { name: 'Сегодня', exact: true }).click();
        await page.waitForTimeout(1_000);
      }
      await page.close();
    }
    measured.push(first, again);
  }
  return measured;
}

async function askForPeriod(
  page: Page,
  { mode, sign }: ReturnType<typeof periodsOf>[number],
): Promise<number> {
  await page.getByRole('button', { name: /^Другой период/ }).click();
  const sheet = page.getByRole('dialog');
  await sheet.getByText(mode, { exact: true }).click();
  await page.waitForTimeout(1_000);
  return tapUntil(sheet.getByRole('button', { name: 'Показать отчёт' }), 'main section', sign);
}
