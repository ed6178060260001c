// One phone in somebody's hand: what he taps, types and reads, whatever language it speaks.
import type { Locator, Page } from 'playwright';
import type { TranslationParameters, UiLocale } from '../../../src/domain/text/translate';
import { uiLocaleStorageKey } from '../../../src/ui/locale-choice';
import type { Member } from '../../server/business';
import type { BuiltApp } from '../app';
import { literally, wordsIn } from './words';

export type Phone = ReturnType<typeof holdPhone>;

export async function signIn(app: BuiltApp, member: Member, locale: UiLocale): Promise<Phone> {
  const page = await app.openPhone();
  const language = [uiLocaleStorageKey, locale] as const;
  await page.addInitScript(([key, value]) => localStorage.setItem(key, value), language);
  await page.reload();
  const phone = holdPhone(page, locale, member.role === 'owner');
  await phone.type('Email', member.email);
  await phone.type('Пароль', member.password);
  await phone.tap('Войти');
  await phone.tap('Пропустить');
  return phone;
}

/** All send what they have, and hear what the others have sent. */
export async function meet(phones: readonly Phone[]): Promise<void> {
  for (const { page } of phones) await page.context().setOffline(false);
  for (const { page, words } of phones) {
    await page.getByRole('button', { name: words('Актуально') }).waitFor();
  }
  // Whoever was first has not heard all: when it comes back into reach, a phone does not wait for its next turn.
  for (const { page } of phones) {
    await page.context().setOffline(true);
    await page.context().setOffline(false);
  }
}

/** All words are given in Russian. */
export function holdPhone(page: Page, locale: UiLocale, isOwner: boolean) {
  const pattern = (russian: string, values?: TranslationParameters) => wordsIn(locale, russian, values);
  const words = (russian: string, values?: TranslationParameters) =>
    new RegExp(`^${pattern(russian, values)}$`, 'i');
  /** What is on top: the last sheet that is open, or else the screen. */
  const front = page.locator('body:not(:has([role=dialog])), [role=dialog]').last();
  const button = (name: string) => front.getByRole('button', { name: words(name) }).first();
  const field = (label: string) => front.getByLabel(words(label)).first();
  const anythingNamed = (name: RegExp) =>
    (['link', 'tab'] as const)
      .reduce((found, role) => found.or(front.getByRole(role, { name })), front.getByRole('button', { name }))
      .first();
  const sheetsGone = () => page.getByRole('dialog').first().waitFor({ state: 'detached' });

  return {
    page,
    locale,
    isOwner,
    pattern,
    words,
    front,
    button,
    field,
    sheetsGone,
    tap: (name: string) => button(name).click(),
    /** A row, a fold or a tab begins with its name and goes on with what is in it. */
    tapRow: (name: string) => anythingNamed(new RegExp(`^${pattern(name)}`)).click(),
    /** What bears the name of goods, a customer or a place among other words. */
    tapOn: (name: string) => anythingNamed(new RegExp(literally(name))).click(),
    /** Of several that stand side by side. */
    choose: (name: string) =>
      front
        .locator('label')
        .filter({ has: page.getByRole('radio', { name: words(name) }) })
        .first()
        .click(),
    type: (label: string, text: string | number) => field(label).fill(String(text)),
    sees: (text: string) => page.getByText(words(text)).first().waitFor(),
    /** One of the four in the bar at the bottom. */
    open: (section: string) =>
      page
        .getByRole('navigation', { name: words('Основная навигация') })
        .getByRole('link', { name: words(section) })
        .click(),
    /** A sheet first closes what is open in it. */
    async putAway() {
      await page.keyboard.press('Escape');
      await page.waitForTimeout(500);
      if (await page.getByRole('dialog').first().isVisible()) await page.keyboard.press('Escape');
      await sheetsGone();
    },
  };
}

export async function textOf(place: Locator): Promise<string> {
  return (await place.innerText()).replace(/\s+/g, ' ');
}
