import { useState } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { BottomSheet } from './BottomSheet';
import { Field } from './Field';
import { renderInTest } from './render-in-test';
import { subscribeToSheets } from './scroll-lock';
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

/** The mouse of the tests scrolls the page itself when it misses at first. */
async function tap(name: string) {
  const button = await page.getByRole('button', { name }).findElement();
  button.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  button.dispatchEvent(new PointerEvent('click', { bubbles: true }));
}

function Cart() {
  const [step, setStep] = useState<'short' | 'counted' | 'paying' | 'sold'>('short');
  return (
    <div style={{ minHeight: 'max(100dvh, var(--kept-height, 0px))' }}>
      <h1>Новая операция</h1>
      {step !== 'sold' && (
        <>
          <div style={{ height: 1_500 }} />
          <button type="button" onClick={() => setStep('counted')}>
            −
          </button>
          <div style={{ height: step === 'short' ? 400 : 200 }} />
          <button type="button" style={{ position: 'fixed', bottom: 0 }} onClick={() => setStep('paying')}>
            Оформить
          </button>
        </>
      )}
      {step === 'paying' && <BottomSheet title="Оплата" onClose={() => setStep('sold')} />}
    </div>
  );
}

test('a cart that was sold leaves no empty screen behind', async () => {
  onTestFinished(keepTappedInPlace());
  await page.viewport(360, 592);
  const view = renderInTest(<Cart />);
  onTestFinished(view.unmount);
  window.scrollTo(0, document.documentElement.scrollHeight);
  await tap('−');
  await expect.poll(() => document.documentElement.style.getPropertyValue('--kept-height')).not.toBe('');
  await tap('Оформить');
  await tap('Закрыть');
  await expect.element(page.getByText('Новая операция')).toBeInViewport();
});

function Operation() {
  const [isShort, setShort] = useState(false);
  const [isChoosing, setChoosing] = useState(false);
  return (
    <div style={{ minHeight: 'max(100dvh, var(--kept-height, 0px))' }}>
      <div style={{ height: 200 }} />
      <button type="button" onClick={() => setShort(true)}>
        Расходы
      </button>
      <button type="button" onClick={() => setChoosing(true)}>
        Категории
      </button>
      {!isShort && <div style={{ height: 1_000 }} />}
      {isChoosing && <BottomSheet title="Категории расходов" onClose={() => setChoosing(false)} />}
    </div>
  );
}

test('a sheet that is left without a choice leaves the page where it was', async () => {
  onTestFinished(keepTappedInPlace());
  await page.viewport(360, 592);
  const view = renderInTest(<Operation />);
  onTestFinished(view.unmount);
  window.scrollTo(0, 110);
  await tap('Расходы');
  await expect.poll(() => document.documentElement.style.getPropertyValue('--kept-height')).not.toBe('');
  await tap('Категории');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  const places: number[] = [];
  const stopWatching = subscribeToSheets(() => places.push(window.scrollY));
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  stopWatching();
  expect(places).toEqual([110]);

  await tap('Категории');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // What a browser's "back" does before it is caught.
  const moved = new Promise((resume) => document.addEventListener('scroll', resume, { once: true }));
  window.scrollTo(0, 0);
  await moved;
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => window.scrollY).toBe(110);
});
