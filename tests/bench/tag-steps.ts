import type { Locator } from 'playwright';
import { goals, type Measured, newStep, type StepOptions, slowDown, tapUntil } from './app-steps';

const productsPerRun = 4;

/** The owner tags without a pause: his taps fall into the moments in which the catalogue is counted anew. */
export async function measureTags({ context, address, runs, slowdown }: StepOptions): Promise<Measured[]> {
  const steps = {
    open: newStep('opening the tag chat', goals.first),
    answer: newStep('an answer there, until the next question', goals.letter),
    slowest: newStep('the slowest answer of a run', goals.letter),
    save: newStep('saving a product there, until the next one', goals.finalize),
  };
  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    await slowDown(page, slowdown);
    await page.goto(`${address}products`);
    await page.waitForTimeout(8_000);
    const chat = page.getByRole('link', { name: /^Теги/ });
    steps.open.times.push(await tapUntil(chat, 'main h2 + span'));
    const answers: number[] = [];
    for (let product = 0; product < productsPerRun; product += 1) {
      const save = page.getByRole('button', { name: 'Сохранить' });
      while ((await save.count()) === 0) {
        const skip = page.getByRole('button', { name: 'Не знаю', exact: true });
        const answer =
          (await skip.count()) > 0 ? skip : page.getByRole('button', { name: 'Лето', exact: true });
        answers.push(await tapUntilChanged(answer, '[aria-live=polite] .text-title'));
        await page.waitForTimeout(300);
      }
      steps.save.times.push(await tapUntilChanged(save, 'main h2'));
      await page.waitForTimeout(300);
    }
    steps.answer.times.push(...answers);
    steps.slowest.times.push(Math.max(...answers));
    await page.close();
  }
  return Object.values(steps);
}

function tapUntilChanged(target: Locator, selector: string): Promise<number> {
  return target.evaluate(async (element: HTMLElement, wanted) => {
    const shown = () => document.querySelector(wanted)?.textContent;
    const before = shown();
    const start = performance.now();
    element.click();
    return (await untilPainted(() => shown() !== before)) - start;
  }, selector);
}
