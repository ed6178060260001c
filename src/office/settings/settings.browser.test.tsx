/*
 * Exercises the season months, the password sheet and the settings panel in Vitest's browser mode.
 * Tests that depend on a role or on stored data open a device in that mode first, then render,
 * press buttons and check the page or the local database. The rendered view is shared with the
 * cleanup hook, which takes it down after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { appSettingsSchema } from '../../domain/records/app-settings';
import { SessionInTest } from '../../session/session-in-test';
import { posDatabase } from '../../store/database';
import { loadLocalAppSettings } from '../../store/table-readers';
import { closeDevice, type DeviceMode, openDevice } from '../../sync/test-modes';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { ChangePasswordSheet } from './ChangePasswordSheet';
import { SeasonMonthsSection } from './SeasonMonthsSection';
import { SettingsPanel } from './SettingsPanel';
import { updateSeasonSellingMonths } from './season-months';

let view: RenderedView | undefined;
// The view goes before the device, so no mounted component is left working on a closed one. The
// optional call covers a test that fails before its first render.
afterEach(() => {
  view?.unmount();
  closeDevice();
});

/**
 * Takes the full accessible name, month and season together, because the month alone would fit
 * several seasons.
 */
const month = (name: string) => page.getByRole('button', { name, exact: true });

async function openSeasons(mode: DeviceMode) {
  await openDevice(mode);
  // No season months are given here. Summer still ends up as 1 to 8 after only 1 and 2 are
  // pressed, so 3 to 8 come from defaults.
  const settings = { id: 'app', seedVersion: 1, roleProfiles: [], createdAt: 1, updatedAt: 1 };
  await posDatabase.appSettings.put(appSettingsSchema.parse(settings));
  view = renderInTest(<SeasonMonthsSection />);
}

const summer = async () => (await loadLocalAppSettings())?.seasonSellingMonths.summer;

test.each<DeviceMode>(['demo', 'owner'])('two quick presses in the months both hold (%s)', async (mode) => {
  await openSeasons(mode);
  // Plain DOM clicks fire back to back with no wait between them. Awaited clicks could let the
  // first save finish and hide a second one that overwrites it.
  for (const name of ['янв, лето', 'фев, лето']) (month(name).element() as HTMLElement).click();
  await expect.element(month('фев, лето')).toHaveAttribute('aria-pressed', 'true');
  await expect.element(month('янв, лето')).toHaveAttribute('aria-pressed', 'true');
  expect(await summer()).toEqual([1, 2, 3, 4, 5, 6, 7, 8]);
});

test('a season without a month says that it is not offered', async () => {
  await openSeasons('demo');
  // The demi list checks the tidying on save: the repeated 3 and the impossible 13 drop out and
  // the rest is sorted, leaving 1 and 3.
  await updateSeasonSellingMonths(() => ({ winter: [12], demi: [3, 3, 13, 1], summer: [] }));
  expect((await loadLocalAppSettings())?.seasonSellingMonths.demi).toEqual([1, 3]);
  // December was winter's last month, so winter now joins summer in being empty, hence two notes.
  await month('дек, зима').click();
  await expect.poll(() => page.getByText(/этот сезон предлагаться не будет/).all().length).toBe(2);
});

test('months are not saved over settings that have not arrived yet, nor by a seller', async () => {
  await openDevice('owner');
  // No settings row has been stored on this device, so the press must end in an error.
  view = renderInTest(<SeasonMonthsSection />);
  await month('янв, лето').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не удалось сохранить');
  closeDevice();
  await openDevice('seller');
  await expect(updateSeasonSellingMonths((stored) => stored)).rejects.toThrow(
    'Только владелец может менять товары и учётные позиции.',
  );
});

test('a refused password leaves what was typed; one field at a time shows its text', async () => {
  // The rejection itself carries only «401»; the wording shown comes from authFailure in the
  // session.
  const changePassword = vi.fn(() => Promise.reject(new Error('401')));
  view = renderInTest(
    <SessionInTest session={{ changePassword, authFailure: 'current-password-invalid' }}>
      <ChangePasswordSheet onClose={vi.fn()} onChanged={vi.fn()} />
    </SessionInTest>,
  );
  const save = page.getByRole('button', { name: 'Сохранить новый пароль' });
  const field = (label: string) => page.getByLabelText(label, { exact: true });
  // The surrounding spaces are deliberate: they must reach changePassword untrimmed.
  await field('Текущий пароль').fill(' старый ');
  // Seven characters, one short of the minimum, keep saving disabled even though both entries
  // match.
  await field('Новый пароль').fill('1234567');
  await field('Повторите новый пароль').fill('1234567');
  await expect.element(save).toBeDisabled();
  await field('Новый пароль').fill('12345678');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Новый пароль и повтор не совпадают.');
  await field('Повторите новый пароль').fill('12345678');

  await page.getByRole('button', { name: 'Показать поле «Новый пароль»' }).click();
  // Revealing the second field has to mask the first again.
  await page.getByRole('button', { name: 'Показать поле «Текущий пароль»' }).click();
  await expect.element(field('Текущий пароль')).toHaveAttribute('type', 'text');
  await expect.element(field('Новый пароль')).toHaveAttribute('type', 'password');

  await save.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Текущий пароль указан неверно.');
  expect(changePassword).toHaveBeenCalledWith(' старый ', '12345678');
  await expect.element(field('Новый пароль')).toHaveValue('12345678');
});

test('a seller finds only his account and the looks of the app', async () => {
  await openDevice('seller');
  view = renderInTest(
    <SessionInTest session={{ session: (await posDatabase.authSession.toArray())[0] }}>
      <SettingsPanel isOwner={false} />
    </SessionInTest>,
  );
  await expect.element(page.getByText('Аккаунт продавца')).toBeVisible();
  expect(page.getByRole('heading', { level: 2 }).all()).toHaveLength(2);
  expect(page.getByRole('button', { name: /Сменить пароль/ }).query()).toBeNull();
});
