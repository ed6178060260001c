import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { requestOnboardingRestart } from '../../session/shell-requests';
import { testSession } from '../../store/test-device';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { OnboardingTour, type OnboardingTourProps } from './OnboardingTour';
import { onboardingIdentity, readOnboardingOutcome, storeOnboardingOutcome } from './onboarding-identity';

const session = testSession();
const identity = onboardingIdentity(session, true);
if (identity === null) throw new Error('A signed-in user has an identity.');
const outcome = () => readOnboardingOutcome(identity);
const button = (name: string) => page.getByRole('button', { name });
const welcome = page.getByRole('dialog', { name: 'Быстрое обучение' });
const navigate = vi.fn();

let view: RenderedView;

beforeEach(() => localStorage.clear());
afterEach(() => {
  view.unmount();
  navigate.mockReset();
});

/** An app of one control, which the first step points at. */
function App(props: Partial<OnboardingTourProps>) {
  const [path, setPath] = useState('/settings');
  return (
    <>
      <button type="button" data-tour="mobile-sync-status" style={{ position: 'fixed', bottom: 20 }}>
        Связь
      </button>
      <OnboardingTour
        session={session}
        remoteEnabled
        currentPath={path}
        navigate={(next, replace) => {
          navigate(next, replace);
          setPath(next);
        }}
        {...props}
      />
    </>
  );
}

test('the tour is offered once, after the sheet in its way has closed, and skipping it is remembered', async () => {
  view = renderInTest(<App />);
  await expect.element(welcome).toBeVisible();
  view.rerender(<App autoPromptBlocked />);
  await expect.element(welcome).not.toBeInTheDocument();
  view.rerender(<App />);
  await button('Пропустить').click();
  expect(outcome()).toBe('skipped');

  view.unmount();
  view = renderInTest(<App />);
  expect(welcome.elements()).toHaveLength(0);
});

test('the demo never offers it, but starts it on request', async () => {
  view = renderInTest(<App session={null} remoteEnabled={false} />);
  expect(welcome.elements()).toHaveLength(0);
  requestOnboardingRestart();
  await expect.element(page.getByText('1/15')).toBeVisible();
});

test('it leads through the pages, keeps the focus, and the control in the light cannot be pressed', async () => {
  view = renderInTest(<App />);
  await button('Начать обучение').click();
  const card = page.getByRole('dialog', { name: 'Сначала смотри на синхронизацию' });
  await expect.element(card).toHaveFocus();
  await expect.element(button('Назад')).toBeDisabled();
  // The control stands low, so the card makes room above it.
  await expect.poll(() => card.element().getBoundingClientRect().top).toBe(84);
  const light = page.getByText('Связь').element().getBoundingClientRect();
  const touched = document.elementFromPoint(light.left + 5, light.top + 5);
  expect(touched?.closest('button')).toBeNull();

  await userEvent.tab({ shift: true });
  await expect.element(button('Далее')).toHaveFocus();
  await userEvent.tab();
  await expect.element(button('Пропустить')).toHaveFocus();

  await button('Далее').click();
  expect(navigate.mock.calls).toEqual([['/', true]]);
  await expect.element(page.getByText(/^Этот элемент сейчас не виден/)).toBeVisible();
});

test('the last step completes it; a repeated tour can still be skipped', async () => {
  const seller = testSession({ role: 'seller' });
  const sellerIdentity = onboardingIdentity(seller, true);
  if (sellerIdentity === null) throw new Error('A signed-in user has an identity.');
  view = renderInTest(<App session={seller} />);
  await button('Начать обучение').click();
  for (let step = 1; step < 9; step += 1) await button('Далее').click();
  await button('Готово').click();
  expect(readOnboardingOutcome(sellerIdentity)).toBe('completed');
  expect(outcome()).toBeNull();

  const control = button('Связь');
  (control.element() as HTMLElement).focus();
  requestOnboardingRestart();
  await expect.element(page.getByText('1/9')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(control).toHaveFocus();
  expect(readOnboardingOutcome(sellerIdentity)).toBe('skipped');
  expect(document.body.style.overflow).toBe('');
});

test('a session renewed during a repeated tour ends it', async () => {
  storeOnboardingOutcome(identity, 'completed');
  view = renderInTest(<App />);
  requestOnboardingRestart();
  await expect.element(page.getByText('1/15')).toBeVisible();
  view.rerender(<App session={{ ...session }} />);
  await expect.element(page.getByText('1/15')).not.toBeInTheDocument();
  expect(outcome()).toBe('completed');
});
