import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { catalogPickerDefaultCopy } from './catalog-picker-copy';
import { ProductCatalogPickerSheet, type ProductCatalogPickerSheetProps } from './ProductCatalogPickerSheet';

const option = (modelName: string, category = '') => ({
  id: modelName,
  modelName,
  category,
  searchText: `${modelName} ${category}`,
  label: 'own field',
});
type Option = ReturnType<typeof option>;

const numbered = Array.from({ length: 41 }, (_, index) => option(`Модель ${index + 1}`));
const onSelect = vi.fn();
const onClose = vi.fn();

let view: RenderedView;
afterEach(() => {
  view.unmount();
  vi.clearAllMocks();
});

type PickerProps = Pick<ProductCatalogPickerSheetProps<Option>, 'options' | 'copy'>;

function Picker(props: PickerProps) {
  const [query, setQuery] = useState('');
  return (
    <ProductCatalogPickerSheet
      {...props}
      query={query}
      onQueryChange={setQuery}
      onSelect={onSelect}
      onClose={onClose}
    />
  );
}

function open(options: Option[], copy?: PickerProps['copy']) {
  view = renderInTest(<Picker options={options} copy={copy} />);
}
const search = page.getByRole('searchbox', { name: 'Поиск по каталогу' });
const status = page.getByRole('status');
const rows = page.getByRole('button', { name: /^Модель/ });

test('without a search the first 40 are shown, with one up to 80', async () => {
  open(numbered);
  await expect.element(search).toHaveFocus();
  await expect.element(status).toHaveTextContent('Найдено: 41Показаны первые 40');
  expect(rows.all()).toHaveLength(40);
  await search.fill('   ');
  expect(rows.all()).toHaveLength(40);
  await search.fill('МОДЕЛЬ');
  await expect.poll(() => rows.all().length).toBe(41);
  await expect.element(status).toHaveTextContent(/^Найдено: 41$/);
});

test('a name is found by a part of it, whatever its apostrophe, and handed over whole', async () => {
  const shirt = option('Koʻylak', 'Karvon');
  open([shirt, ...numbered]);
  await search.fill("ko'y");
  await expect.element(status).toHaveTextContent('Найден 1 товар');
  await page.getByRole('button', { name: 'Koʻylak Karvon' }).click();
  expect(onSelect).toHaveBeenCalledExactlyOnceWith(shirt);
  expect(onClose).not.toHaveBeenCalled();
  await search.fill('пальто');
  await expect.element(status).toHaveTextContent('Найдено: 0');
  await expect.element(page.getByText('Ничего не найдено')).toBeVisible();
  await page.getByRole('button', { name: 'Ввести товар вручную' }).click();
  expect(onClose).toHaveBeenCalledOnce();
});

test('a screen with words of its own can do without the footer', async () => {
  open(numbered, { ...catalogPickerDefaultCopy('ru'), title: 'Главный товар', footerActionLabel: null });
  await expect.element(page.getByRole('dialog', { name: 'Главный товар' })).toBeVisible();
  await expect.element(page.getByText('Без типа / бренда').first()).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Ввести товар вручную' })).not.toBeInTheDocument();
});
