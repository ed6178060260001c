import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { mountApp } from './mount-app';

function BrokenApp(): never {
  throw new Error("The index 'searchText' is missing.");
}

test('a failure around the screens shows the error card instead of an empty page', async () => {
  const report = vi.spyOn(globalThis, 'reportError').mockImplementation(() => undefined);
  mountApp(document.body.appendChild(document.createElement('div')), <BrokenApp />);
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Не удалось открыть локальные данные после обновления.');
  expect(report).toHaveBeenCalledOnce();
});
