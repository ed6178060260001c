import { type ReactNode, StrictMode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { newSaleDraft } from '../../accounting/drafts/draft-rules';
import { posDatabase } from '../../store/database';
import type { AuthFailureKind } from '../../sync/server/account-failures';
import { LocaleProvider } from '../../ui/LocaleProvider';
import '../../ui/theme.css';
import { LoginScreen, type LoginScreenProps } from './LoginScreen';
import { PasswordChangeScreen, type PasswordChangeScreenProps } from './PasswordChangeScreen';

let root: Root;

beforeEach(() => {
  localStorage.clear();
  root = createRoot(document.body.appendChild(document.createElement('div')));
});

afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
});

function show(screen: ReactNode) {
  root.render(
    <StrictMode>
      <LocaleProvider surface="mobile">{screen}</LocaleProvider>
    </StrictMode>,
  );
}

const idle = { isSubmitting: false, authFailure: null, errorMessage: null };
const neverDone = () => new Promise<void>(() => {});
const button = (name: string) => page.getByRole('button', { name });

function showLogin(props: Partial<LoginScreenProps> = {}) {
  const onSubmit = vi.fn(neverDone);
  const onStartDemo = vi.fn(neverDone);
  show(<LoginScreen {...idle} onSubmit={onSubmit} onStartDemo={onStartDemo} {...props} />);
  return { onSubmit, onStartDemo };
}

const email = page.getByLabelText('Email');
const password = page.getByLabelText('Пароль', { exact: true });

test('a double tap signs in once, with the texts exactly as typed', async () => {
  const { onSubmit, onStartDemo } = showLogin();
  await email.fill(' kamola@mabrel.example ');
  await password.fill(' secret ');
  await button('Войти').dblClick();

  expect(onSubmit.mock.calls).toEqual([
    [{ kind: 'password', email: ' kamola@mabrel.example ', password: ' secret ' }],
  ]);
  await expect.element(button('Входим…')).toHaveAttribute('aria-busy', 'true');
  await expect.element(button('Попробовать демо')).toBeDisabled();
  expect(onStartDemo).not.toHaveBeenCalled();
});

test('blank fields are never sent, by the Enter key either', async () => {
  const { onSubmit } = showLogin();
  await email.fill('kamola@mabrel.example');
  await password.fill('   ');
  await expect.element(button('Войти')).toBeDisabled();
  await userEvent.keyboard('{Enter}');
  expect(onSubmit).not.toHaveBeenCalled();
});

test('the Enter key sends the fields, and the focus is not lost with them while the server answers', async () => {
  const { onSubmit } = showLogin();
  await email.fill('kamola@mabrel.example');
  await password.fill('secret');
  await userEvent.keyboard('{Enter}');
  expect(onSubmit).toHaveBeenCalledTimes(1);
  await expect.element(password).toBeDisabled();
  await expect.element(button('Входим…')).toHaveFocus();
});

test('a double tap starts one demo, and a refused start can be tried again', async () => {
  let refuse = () => {};
  const onStartDemo = vi.fn(
    () =>
      new Promise<void>((_, reject) => {
        refuse = () => reject(new Error('refused'));
      }),
  );
  showLogin({ onStartDemo });
  await button('Попробовать демо').dblClick();
  expect(onStartDemo).toHaveBeenCalledTimes(1);
  await expect.element(button('Открываем демо…')).toBeVisible();
  await expect.element(button('Войти')).toBeDisabled();

  refuse();
  await button('Попробовать демо').click();
  expect(onStartDemo).toHaveBeenCalledTimes(2);
});

test.each<[AuthFailureKind, string, string, invalidFields: number]>([
  ['invalid-credentials', 'Email или пароль указаны неверно.', 'Email yoki parol notoʻgʻri.', 2],
  ['old-credentials', 'Если вы недавно меняли пароль', 'Parolni yaqinda oʻzgartirgan boʻlsangiz', 2],
  ['rate-limited', 'Слишком много попыток.', 'Urinishlar juda koʻp.', 0],
  ['session-expired', 'Сессия истекла.', 'Seans muddati tugadi.', 0],
])('the failure "%s" speaks both languages', async (authFailure, russian, uzbek, invalidFields) => {
  showLogin({ authFailure, errorMessage: 'HTTP 4xx' });
  const alert = page.getByRole('alert');
  await expect.element(alert).toHaveTextContent(russian);
  await page.getByText('Oʻzbekcha').click();
  await expect.element(alert).toHaveTextContent(uzbek);
  expect(document.querySelectorAll('[aria-invalid="true"]')).toHaveLength(invalidFields);
});

function showPasswordChange(props: Partial<PasswordChangeScreenProps> = {}) {
  const onSubmit = vi.fn(neverDone);
  const onLogout = vi.fn(neverDone);
  show(<PasswordChangeScreen {...idle} email={null} onSubmit={onSubmit} onLogout={onLogout} {...props} />);
  return { onSubmit, onLogout };
}

const currentPassword = page.getByLabelText('Текущий пароль');
const newPassword = page.getByLabelText('Новый пароль', { exact: true });
const confirmation = page.getByLabelText('Повторите новый пароль');

test.each([
  { current: 'temporary', next: '1234567', repeated: '1234567', isMismatch: false, isReady: false },
  { current: 'temporary', next: '12345678', repeated: '123', isMismatch: true, isReady: false },
  { current: '   ', next: '12345678', repeated: '12345678', isMismatch: false, isReady: false },
  { current: ' temporary ', next: '12345678', repeated: '12345678', isMismatch: false, isReady: true },
])('the new password "$next", repeated as "$repeated" after "$current"', async (typed) => {
  const { onSubmit } = showPasswordChange();
  await currentPassword.fill(typed.current);
  await newPassword.fill(typed.next);
  await confirmation.fill(typed.repeated);
  await userEvent.keyboard('{Enter}');

  expect(page.getByRole('alert').elements()).toHaveLength(typed.isMismatch ? 1 : 0);
  expect(onSubmit.mock.calls).toEqual(
    typed.isReady ? [[{ currentPassword: typed.current, newPassword: typed.next }]] : [],
  );
});

test('a space at the end of the new password is named once', async () => {
  showPasswordChange();
  await newPassword.fill('моя фраза ');
  await confirmation.fill('моя фраза ');
  await expect.element(page.getByText('Пробел в конце')).toBeVisible();
  await newPassword.fill('моя фраза');
  await expect.element(page.getByText('Пробел в конце')).not.toBeInTheDocument();
});

test('while one signs out, the password cannot be changed', async () => {
  const { onLogout } = showPasswordChange();
  await button('Выйти из аккаунта').dblClick();
  await expect.element(button('Завершаем сессию...')).toBeVisible();
  await expect.element(button('Сменить пароль')).toBeDisabled();
  await vi.waitFor(() => expect(onLogout).toHaveBeenCalledTimes(1), 10_000);
});

test('whoever filled a cart when his password was reset reads that it goes with him', async () => {
  await posDatabase.saleDrafts.put({ ...newSaleDraft('retail', null, Date.now()), total: 70_000 });
  onTestFinished(() => posDatabase.saleDrafts.clear());
  const { onLogout } = showPasswordChange();
  await button('Выйти из аккаунта').click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent(/черновик удалится:.*70.000 сум/);
  await button('Остаться').click();
  expect(onLogout).not.toHaveBeenCalled();

  await button('Выйти из аккаунта').click();
  await button('Да, выйти').click();
  expect(onLogout).toHaveBeenCalledOnce();
});

test('a wrong current password marks its own field only', async () => {
  showPasswordChange({ authFailure: 'current-password-invalid' });
  await expect.element(currentPassword).toHaveAttribute('aria-invalid', 'true');
  expect(document.querySelectorAll('[aria-invalid="true"]')).toHaveLength(1);
  await expect.element(currentPassword).toHaveAccessibleDescription('Текущий пароль указан неверно.');
});

test('what comes after the sign-in begins at its top, though its button was scrolled to', async () => {
  await page.viewport(360, 400);
  showLogin();
  await expect.element(email).toBeVisible();
  window.scrollTo(0, 200);
  expect(window.scrollY).toBe(200);
  show(<div style={{ height: 2000 }}>Сегодня</div>);
  await expect.element(page.getByText('Сегодня')).toBeVisible();
  expect(window.scrollY).toBe(0);
});
