import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { posDatabase } from '../../store/database';
import { clearDevice, storedMutation, testId } from '../../store/test-device';
import { LocaleProvider } from '../../ui/LocaleProvider';
import '../../ui/theme.css';
import { ApkUpdateProvider, useApkUpdateContext } from '../package/ApkUpdateProvider';
import { RequiredUpdateScreen } from './RequiredUpdateScreen';

const notes = ['Продажи: итог больше не прыгает', 'Быстрее', 'Чек', 'Склад: новая карта склада'];
const refusal = {
  versionCode: 151,
  minSupportedAppVersionCode: 150,
  downloadUrl: null,
  releaseTitle: 'Осень',
  releaseNotes: notes,
  message: 'Обновитесь сегодня.',
};

function AppUnderTest() {
  const update = useApkUpdateContext();
  if (!update.required) {
    return (
      <button type="button" onClick={() => update.reportRequiredUpdate(refusal)}>
        sync
      </button>
    );
  }
  return (
    <RequiredUpdateScreen
      {...update}
      canStartUpdate
      isUpdating={false}
      updateTarget="web"
      message={update.requiredMessage}
      onUpdate={() => undefined}
    />
  );
}

let root: Root;

beforeEach(async () => {
  await clearDevice();
  localStorage.clear();
  document.documentElement.dataset.theme = 'light';
  const container = document.createElement('div');
  document.body.append(container);
  root = createRoot(container);
  root.render(
    <LocaleProvider surface="mobile">
      <ApkUpdateProvider>
        <AppUnderTest />
      </ApkUpdateProvider>
    </LocaleProvider>,
  );
  await page.getByRole('button', { name: 'sync' }).click();
});

afterEach(() => root.unmount());

test('a refused build is told so in the words of the server, in Uzbek in our own', async () => {
  await expect.element(page.getByRole('dialog', { name: 'Нужна новая версия' })).toBeVisible();
  await expect.element(page.getByText('Обновитесь сегодня.')).toBeVisible();
  await expect.element(page.getByText('новая карта склада')).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'Ещё 1 изменение' }).click();
  await expect.element(page.getByText('новая карта склада')).toBeVisible();

  await page.getByText('Oʻzbekcha').click();
  await expect.element(page.getByRole('dialog', { name: 'Yangi versiya kerak' })).toBeVisible();
  await expect.element(page.getByText('Обновитесь сегодня.')).not.toBeInTheDocument();
  await expect.element(page.getByText('Осень')).not.toBeInTheDocument();
});

test('the keyboard stays on the screen', async () => {
  await expect.element(page.getByRole('dialog')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).toBeVisible();

  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await expect.element(page.getByRole('button', { name: 'Обновить web-версию' })).toHaveFocus();
  await userEvent.keyboard('{Tab}');
  await expect.element(page.getByRole('radio', { name: 'Русский' })).toHaveFocus();
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await expect.element(page.getByRole('button', { name: 'Обновить web-версию' })).toHaveFocus();
});

test('whoever still has unsent changes on his phone is warned not to remove the app', async () => {
  const warning = page.getByText('Не удаляйте приложение', { exact: false });
  await expect.element(page.getByRole('dialog')).toBeVisible();
  await expect.element(warning).not.toBeInTheDocument();
  await posDatabase.syncMutations.put(storedMutation({}, { id: testId(1) }));
  await expect.element(warning).toBeVisible();
});
