import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderInTest } from './render-in-test';
import { SearchField } from './SearchField';
import { SearchTools } from './SearchTools';

test('filters that would hide what is found come back after the search', async () => {
  await page.viewport(360, 330);
  const view = renderInTest(
    <main>
      <SearchField label="Поиск" value="" onChange={() => undefined} />
      <SearchTools>
        <div style={{ height: 150 }}>Фильтры</div>
      </SearchTools>
      Демо-клиент 2
    </main>,
  );
  onTestFinished(view.unmount);
  await page.getByRole('searchbox').click();
  await expect.element(page.getByText('Фильтры')).not.toBeVisible();
  (document.activeElement as HTMLElement).blur();
  await expect.element(page.getByText('Фильтры')).toBeVisible();
});
