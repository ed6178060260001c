import type { ReactNode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { LocaleProvider, useLocale } from './LocaleProvider';
import { LocaleSelector } from './LocaleSelector';
import { uiLocaleStorageKey } from './locale-choice';
import './theme.css';

let root: Root;

beforeEach(() => {
  localStorage.clear();
  root = createRoot(document.body.appendChild(document.createElement('div')));
});

afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
});

function Greeting() {
  return <h1>{useLocale().t('navigation.today')}</h1>;
}

function show(content: ReactNode) {
  root.render(
    <LocaleProvider surface="mobile">
      <Greeting />
      {content}
    </LocaleProvider>,
  );
}

const heading = page.getByRole('heading');
const announcement = () => document.querySelector('[aria-live="polite"]')?.textContent;

test('an unknown stored language starts in Russian and is written back', async () => {
  localStorage.setItem(uiLocaleStorageKey, 'de');
  show(null);
  await expect.element(heading).toHaveTextContent('Сегодня');
  await expect.poll(() => localStorage.getItem(uiLocaleStorageKey)).toBe('ru');
  expect(document.documentElement.lang).toBe('ru');
  expect(announcement()).toBe('');
});

test('a chosen language reaches the screens, the document, the device and the screen reader', async () => {
  const onLocaleSelected = vi.fn();
  show(<LocaleSelector variant="preferences" showLegend onLocaleSelected={onLocaleSelected} />);
  await page.getByText('Oʻzbekcha').click();

  await expect.element(heading).toHaveTextContent('Bugun');
  await expect.element(page.getByRole('radio', { name: 'Oʻzbekcha' })).toBeChecked();
  expect(onLocaleSelected.mock.calls).toEqual([['uz-Latn']]);
  expect(document.documentElement.lang).toBe('uz-Latn');
  expect(document.documentElement.dataset.uiLocale).toBe('uz-Latn');
  expect(document.title).toBe('Mabrel');
  expect(localStorage.getItem(uiLocaleStorageKey)).toBe('uz-Latn');
  expect(announcement()).toBe('Interfeys tili oʻzgartirildi: Oʻzbekcha.');
});

test('a choice made in another window is followed, its removal means Russian', async () => {
  show(null);
  // Its own choice is written after it is drawn, and would undo the other window's.
  await expect.poll(() => localStorage.getItem(uiLocaleStorageKey)).toBe('ru');
  const otherWindow = document.body.appendChild(document.createElement('iframe')).contentWindow;

  otherWindow?.localStorage.setItem(uiLocaleStorageKey, 'uz-Latn');
  await expect.element(heading).toHaveTextContent('Bugun');
  otherWindow?.localStorage.clear();
  await expect.element(heading).toHaveTextContent('Сегодня');
});

test('a device that refuses storage still changes its language', async () => {
  const refuse = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('No space left', 'QuotaExceededError');
  });
  show(<LocaleSelector variant="auth" />);
  await page.getByText('Oʻzbekcha').click();
  await expect.element(heading).toHaveTextContent('Bugun');
  refuse.mockRestore();
});
