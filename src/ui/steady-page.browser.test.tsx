import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { BottomSheet } from './BottomSheet';
import { Field } from './Field';
import { renderInTest } from './render-in-test';
import { keepTappedInPlace } from './steady-page';

test('once the keyboard has gone a form is seen from its beginning again', async () => {
  onTestFinished(keepTappedInPlace());
  await page.viewport(360, 592);
  const view = renderInTest(
    <BottomSheet title="Перенос" onClose={() => undefined}>
      <div style={{ height: 250 }}>Цвет</div>
      <Field label="Количество" />
      <div style={{ height: 100 }} />
    </BottomSheet>,
  );
  onTestFinished(view.unmount);
  await page.getByLabelText('Количество').click();
  await page.viewport(360, 330);
  await expect.element(page.getByText('Цвет')).not.toBeInViewport({ ratio: 1 });
  (document.activeElement as HTMLElement).blur();
  await page.viewport(360, 592);
  await expect.element(page.getByText('Цвет')).toBeInViewport({ ratio: 1 });
});
