/**
 * What `npm run pictures` photographs after the widget page: each step goes on from where the one before stopped.
 * A screen adds itself here; `open` leads to it as a seller would and must work in both languages.
 * @typedef {{ name: string, open: (page: import('playwright').Page) => Promise<unknown>, fullPage?: boolean }} PictureStep
 */

/** @type {PictureStep[]} */
export const pictureSteps = [
  {
    name: 'login',
    open: async (page) => {
      await page.goto(new URL('/', page.url()).href);
      await demoButton(page).waitFor();
    },
  },
  {
    name: 'demo',
    // The navigation appears once the demo is open. The steps after this one work inside it.
    open: async (page) => {
      await demoButton(page).click();
      await page.getByRole('navigation').first().waitFor();
    },
  },
  {
    name: 'today-definitions',
    open: async (page) => {
      // Each pattern holds the Russian and the Uzbek name, so one step serves both languages. With
      // ^ and $ the whole name must fit; without them a longer name that contains these words
      // would match too.
      await page.getByRole('button', { name: /^(Как считается|Qanday hisoblanadi)$/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'tour',
    open: async (page) => {
      // The tour is driven through a dialog as well. If the explanation were still open, the
      // clicks below could land on its last button instead.
      await closeSheet(page);
      await page.evaluate(() => window.dispatchEvent(new Event('quillet:mobile-onboarding-restart')));
      // The third step is the first that points at something the demo has.
      for (const step of [2, 3]) {
        // The last button leads forward: from the first step, two clicks bring 2/15 and then 3/15.
        // Waiting for each number keeps the second click from falling on the step before.
        await page.getByRole('dialog').getByRole('button').last().click();
        await page.getByText(`${step}/15`).waitFor();
      }
    },
  },
  {
    name: 'leave-demo',
    // Only the question about leaving is photographed. The next step dismisses it with Escape, and
    // the demo stays open for the rest of the list.
    open: async (page) => {
      await page.keyboard.press('Escape');
      await page.getByRole('button', { name: /Выйти из демо|Demodan chiqish/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'reports',
    fullPage: true,
    open: async (page) => {
      await closeSheet(page);
      // Addresses, ids and data attributes are the same in both languages, so these locators need
      // no pair of names.
      await page.locator('header a[href="/settings"]').click();
      await page.locator('[data-tour="mobile-owner-settings"]').waitFor();
      // The settings area alone does not show that the figures are there, so an amount from the
      // demo's data is awaited too. If that amount changes, this pattern must change with it.
      await page
        .getByRole('button', { name: /2 000 000/ })
        .first()
        .waitFor();
    },
  },
  {
    name: 'report-details',
    fullPage: true,
    open: async (page) => {
      // Goes on from the report that the step before left open; the first tab shows that the
      // details have unfolded.
      await page.getByText(/^(Детали|Tafsilotlar)$/).click();
      await page.getByRole('tab').first().waitFor();
    },
  },
  {
    name: 'settings',
    fullPage: true,
    open: async (page) => {
      await page.getByRole('button', { name: /^(Настройки|Sozlamalar)$/ }).click();
      await page.getByRole('heading', { name: /^(Сезоны|Mavsumlar)$/ }).waitFor();
    },
  },
  {
    name: 'sale',
    open: async (page) => {
      // The bar awaited here is also the one whose button opens the checkout in a later step.
      await page.locator('nav a[href="/sales/new"]').click();
      await page.locator('[data-summary-bar]').waitFor();
    },
  },
  {
    name: 'sale-lines',
    open: async (page) => {
      await page.getByRole('button', { name: /^(Создать новый черновик|Yangi qoralama yaratish)$/ }).click();
      // More than this is not in the store of the demo, and a warning would stand over the total.
      for (const [goods, count] of [
        ['Чёрный / 2XL-5XL', '6'],
        ['Синий / 48-52', '6'],
        ['Розовый / 6-10', '4'],
      ]) {
        // Each pass adds one line to the draft: open the list of goods, pick one by its text, give
        // the count and confirm with Enter. The three lines are needed again when one is removed.
        await page.locator('[data-tour="mobile-sale-add-product"]').click();
        await page.getByRole('dialog').getByRole('button').filter({ hasText: goods }).click();
        // The count is asked for in the dialog that comes last in the document, so last() finds it
        // even while the list of goods is still open beneath.
        const packSize = page.getByRole('dialog').last().getByRole('textbox');
        await packSize.fill(count);
        await packSize.press('Enter');
        // With first(), this wait ends only when no dialog is left at all: while one of two
        // remains, it is the first. The next pass can then reach the button on the page.
        await page.getByRole('dialog').first().waitFor({ state: 'detached' });
      }
      // Each new line is led into view.
      await page.waitForTimeout(500);
      // scrollIntoView puts the top of the list at the top of the window, where the header would
      // cover it. Scrolling back by the header's height, say 56 pixels, shows the first line below
      // it. Without a header nothing is scrolled back.
      await page.locator('[data-tour="mobile-sale-products"]').evaluate((goods) => {
        goods.scrollIntoView();
        window.scrollBy(0, -(document.querySelector('header')?.clientHeight ?? 0));
      });
    },
  },
  {
    name: 'sale-products',
    open: async (page) => {
      // A product's name is awaited, not just the dialog, so that the picture shows a filled list.
      await page.locator('[data-tour="mobile-sale-add-product"]').click();
      await page.getByRole('dialog').getByText('2345 Лён').waitFor();
    },
  },
  {
    name: 'sale-customers',
    open: async (page) => {
      await closeSheet(page);
      await page.locator('[data-tour="mobile-sale-customer"]').click();
      await page.getByRole('dialog').getByText('Демо-клиент 1').waitFor();
    },
  },
  {
    name: 'sale-checkout',
    open: async (page) => {
      await closeSheet(page);
      await page.locator('[data-summary-bar] button').click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'sale-date',
    // The name is tied down only at its start, which leaves room for whatever follows those words.
    open: async (page) => {
      await closeSheet(page);
      await page
        .getByRole('button', { name: /^(Изменить дату операции|Amal sanasini oʻzgartirish)/ })
        .click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'sale-line-removed',
    open: async (page) => {
      await closeSheet(page);
      // The last such button belongs to the line added last, and the last button of the dialog
      // confirms the removal.
      await page
        .getByRole('button', { name: /^(Удалить|Oʻchirish)/ })
        .last()
        .click();
      await page.getByRole('dialog').getByRole('button').last().click();
      await page.getByRole('button', { name: /^(Отменить|Ortga qaytarish)$/ }).waitFor();
      // nth counts from 0, so nth(2) is the third heading. The draft had three lines; once the
      // third heading is gone, two remain and the picture no longer shows the removed one.
      await page.locator('[data-tour="mobile-sale-products"] h3').nth(2).waitFor({ state: 'detached' });
    },
  },
  {
    name: 'expense-categories',
    open: async (page) => {
      await page.getByText(/^(Расходы|Xarajatlar)$/).click();
      await page.getByRole('button', { name: /^(Категории|Toifalar)$/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'expense',
    open: async (page) => {
      // A locator is looked up anew at each use, so this one serves for the clicks and also for
      // the wait until the sheet is gone.
      const sheet = page.getByRole('dialog');
      await sheet.getByRole('button', { name: /^(Новая категория|Yangi toifa)$/ }).click();
      await sheet.getByLabel(/^(Название категории расходов|Xarajat toifasining nomi)$/).fill('Аренда');
      await sheet.getByRole('button', { name: /^(Добавить категорию|Toifa qoʻshish)$/ }).click();
      await sheet.waitFor({ state: 'detached' });
      // The amount is typed but not saved, so that the filled form is photographed. The next step
      // saves it.
      await page.getByLabel(/^(Сумма расхода|Xarajat summasi)/).fill('50000');
    },
  },
  {
    name: 'today-sale',
    fullPage: true,
    open: async (page) => {
      await page.getByRole('button', { name: /^(Сохранить расход|Xarajatni saqlash)$/ }).click();
      // The heading is awaited before the screen is left, so that the expense has arrived in the
      // list first.
      await page.getByRole('heading', { name: /^(Расходы за сегодня|Bugungi xarajatlar)$/ }).waitFor();
      await page.locator('nav a[href="/"]').click();
      await page.getByRole('article').first().getByRole('button').first().click();
    },
  },
  {
    name: 'today-void',
    // Needs the sale that the step before unfolded. Voiding is not confirmed here: the next step
    // closes the dialog.
    open: async (page) => {
      await page.getByRole('button', { name: /^(Аннулировать|Bekor qilish)$/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'products',
    open: async (page) => {
      await closeSheet(page);
      await page.locator('nav a[href="/products"]').click();
      await page.locator('main a[href^="/products/"]', { hasText: '2512 Классик' }).waitFor();
    },
  },
  {
    name: 'product-new',
    open: async (page) => {
      await page.getByRole('button', { name: /^(Добавить товар|Tovar qoʻshish)$/ }).click();
      const sheet = page.getByRole('dialog');
      await sheet.getByText(/^(По цветам|Ranglar boʻyicha)$/).click();
      // The field takes one colour at a time, and each must be added before the next one is filled
      // in, since fill replaces the text.
      for (const color of ['Белый', 'Голубой']) {
        await sheet.getByLabel(/^(Цвет|Rang)$/).fill(color);
        await sheet.getByRole('button', { name: /^(Добавить|Qoʻshish)$/ }).click();
      }
    },
  },
  {
    name: 'products-filters',
    open: async (page) => {
      await closeSheet(page);
      await page.getByRole('button', { name: /^(Фильтры товаров|Tovar filtrlari)/ }).click();
      await page
        .getByRole('dialog')
        .getByText(/По локациям|Joylar boʻyicha/)
        .click();
    },
  },
  {
    name: 'products-sold-out',
    open: async (page) => {
      await closeSheet(page);
      await page.getByRole('button', { name: /^(Проблемные остатки|Qoldiq muammolari)/ }).click();
      // This product shows that the list of problems is filled. It turns up again in the cargo
      // steps.
      await page.getByRole('dialog').getByText('City Basic').waitFor();
    },
  },
  {
    name: 'warehouses',
    open: async (page) => {
      await closeSheet(page);
      await page.locator('[data-tour="mobile-products-storage"]').click();
      await page.getByRole('dialog').getByRole('textbox').first().waitFor();
    },
  },
  {
    name: 'map-shelf',
    open: async (page) => {
      // first() keeps to the warehouse sheet if another dialog opens over it. The button that
      // creates the level is therefore looked for in the whole page.
      const sheet = page.getByRole('dialog').first();
      await sheet.getByRole('tab', { name: /^(Карта склада|Ombor xaritasi)$/ }).click();
      await sheet
        .getByRole('button', { name: /^(Создать первый уровень|Birinchi darajani yaratish)$/ })
        .click();
      await page.getByRole('button', { name: /^(Создать уровень|Daraja yaratish)$/ }).click();
      // Again counted from 0: this opens the fourth cell of the new level.
      await sheet.locator('[data-map-cell]').nth(3).click();
      await sheet.getByRole('button', { name: /^(Добавить товар|Tovar qoʻshish)$/ }).click();
      await sheet.getByRole('button', { name: /^2512 Классик/ }).waitFor();
      // The map moves until the open shelf shows over its panel.
      await page.waitForTimeout(500);
    },
  },
  {
    name: 'map-found',
    open: async (page) => {
      const sheet = page.getByRole('dialog');
      // Chooses the product offered for the cell that the step before opened. The search below
      // then has a place on the map to lead to.
      await sheet.getByRole('button', { name: /^2512 Классик/ }).click();
      // Looked for inside the shelf's panel only, because a button of the same name elsewhere in
      // the sheet would make the click ambiguous or close too much.
      await sheet
        .locator('[data-shelf-scroll]')
        .getByRole('button', { name: /^(Закрыть|Yopish)$/ })
        .click();
      await sheet.getByRole('searchbox').fill('2512');
      await sheet.getByRole('button', { name: /2512 Классик/ }).click();
      await sheet.getByRole('button', { name: /^(Открыть ячейку|Katakni ochish)$/ }).waitFor();
    },
  },
  {
    name: 'transfer-add',
    open: async (page) => {
      // Made before the old sheet closes, yet it finds the new one, as nothing is looked up until
      // it is used.
      const sheet = page.getByRole('dialog');
      await closeSheet(page);
      await page.getByRole('button', { name: /^(Перенос|Koʻchirish)$/ }).click();
      await sheet.getByRole('button', { name: /^(Новый список|Yangi roʻyxat)$/ }).click();
      await sheet.getByRole('button', { name: /^(Добавить товар|Tovar qoʻshish)$/ }).click();
      await sheet
        .getByRole('button', { name: /^(Настроить|Sozlash)/ })
        .first()
        .click();
      await sheet.getByLabel(/^(Штуки для|Donalar soni)/).fill('3');
    },
  },
  {
    name: 'transfer',
    open: async (page) => {
      const sheet = page.getByRole('dialog');
      // Confirms the 3 pieces that the step before typed and left in the field for its picture.
      await sheet.getByLabel(/^(Штуки для|Donalar soni)/).press('Enter');
      await sheet.getByRole('button', { name: /^(К списку|Roʻyxatga qaytish)/ }).click();
      await sheet.getByText(/^(Черновик сохранён|Qoralama saqlandi)$/).waitFor();
    },
  },
  {
    name: 'transfer-history',
    open: async (page) => {
      const sheet = page.getByRole('dialog');
      // The separator after the word is part of the pattern, so a button named with the word alone
      // does not fit.
      await sheet.getByRole('button', { name: /^(Перенести|Koʻchirish) · / }).click();
      await sheet.getByRole('button', { name: /^(История|Tarix)/ }).click();
      await sheet.getByRole('button', { name: /^(Список переноса|Koʻchirish roʻyxati)/ }).click();
    },
  },
  {
    name: 'purchases-receiving',
    open: async (page) => {
      await closeSheet(page);
      await page.locator('nav a[href="/products"]').click();
      await page.locator('main a[href="/purchases"]').click();
      await page.getByRole('article').first().waitFor();
    },
  },
  {
    name: 'receive',
    // The goods are not accepted: the next step closes this dialog first.
    open: async (page) => {
      await page.getByRole('button', { name: /^(Принять|Qabul qilish)$/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'cargo-new',
    open: async (page) => {
      await closeSheet(page);
      await page.getByRole('button', { name: /^(Создать карго|Kargo yaratish)$/ }).click();
      await page.getByRole('button', { name: /^(Добавить товар|Tovar qoʻshish)$/ }).click();
      await page.getByRole('button', { name: /City Basic/ }).click();
      await page.getByLabel(/^(Количество в карго|Kargodagi miqdor)$/).waitFor();
    },
  },
  {
    name: 'cargo',
    open: async (page) => {
      // Saves the cargo begun in the step before. Its product must then be listed under the cargo
      // tab, which proves that it was stored.
      await page.getByRole('button', { name: /^(Сохранить|Saqlash)$/ }).click();
      await page.getByRole('dialog').waitFor({ state: 'detached' });
      await page.locator('#procurement-tab-cargo').click();
      await page.getByText('City Basic').waitFor();
    },
  },
  {
    name: 'purchases',
    open: async (page) => {
      await page.locator('#procurement-tab-purchases').click();
      await page.locator('main a[href^="/purchases/"]').first().waitFor();
    },
  },
  {
    name: 'purchases-filters',
    open: async (page) => {
      await page.getByRole('button', { name: /^(Изменить фильтры|Filtrlarni oʻzgartirish)/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'purchases-suppliers',
    open: async (page) => {
      await closeSheet(page);
      await page.locator('#procurement-tab-suppliers').click();
    },
  },
  {
    name: 'supplier-payment',
    open: async (page) => {
      // Playwright refuses to click when several elements fit, and a list can have this button in
      // each row, so the first is taken.
      await page
        .getByRole('button', { name: /^(Оплата|Toʻlov)$/ })
        .first()
        .click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'supplier',
    fullPage: true,
    open: async (page) => {
      await closeSheet(page);
      await page.locator('main a[href^="/suppliers/"]').first().click();
      await page.locator('main section h1').waitFor();
    },
  },
  {
    name: 'purchases-report',
    open: async (page) => {
      // The supplier's page has to be left first, as the report is opened from the purchases.
      await page.getByRole('button', { name: /^(К закупам|Xaridlarga)$/ }).click();
      await page
        .getByRole('button', { name: /^(Открыть отчёт по закупам|Xaridlar hisobotini ochish)$/ })
        .click();
    },
  },
  {
    name: 'purchase',
    fullPage: true,
    open: async (page) => {
      // Comes in again through the navigation, because the step before ends in the report and not
      // in the list.
      await page.locator('nav a[href="/products"]').click();
      await page.locator('main a[href="/purchases"]').click();
      await page.locator('#procurement-tab-purchases').click();
      await page.locator('main a[href^="/purchases/"]', { hasText: 'City Basic' }).first().click();
      await page.getByRole('button', { name: /^(История строки|Qator tarixi)/ }).click();
    },
  },
  {
    name: 'purchase-edit',
    open: async (page) => {
      await page
        .getByRole('button', { name: /^(Изменить|Oʻzgartirish)$/ })
        .first()
        .click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'purchase-correction',
    open: async (page) => {
      await closeSheet(page);
      // The correction is behind the line's own menu, so that menu has to be opened first.
      await page
        .getByRole('button', { name: /^(Действия со строкой|Qator bilan amallar)/ })
        .first()
        .click();
      await page.getByRole('button', { name: /^(Корректировка|Tuzatish)$/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'customers',
    open: async (page) => {
      await closeSheet(page);
      await page.locator('nav a[href="/customers"]').click();
      await page.locator('main a[href^="/customers/"]').first().waitFor();
    },
  },
  {
    name: 'customer-new',
    open: async (page) => {
      await page.locator('[data-tour="mobile-customers-add"]').click();
      // The demo already has a customer of this name, the one awaited in the sale's list, so the
      // form is shown with a name that is taken.
      await page.getByRole('dialog').locator('input').first().fill('Демо-клиент 1');
    },
  },
  {
    name: 'customer',
    fullPage: true,
    open: async (page) => {
      await closeSheet(page);
      // hasText looks for a part of the text: "Демо-клиент 2" would also fit "Демо-клиент 20", and
      // first() settles on one.
      await page.locator('main a[href^="/customers/"]', { hasText: 'Демо-клиент 2' }).first().click();
      await page.getByRole('article').first().waitFor();
    },
  },
  {
    name: 'customer-payment',
    open: async (page) => {
      await page.getByRole('button', { name: /^(Записать оплату|Toʻlovni yozish)$/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'customer-debt',
    open: async (page) => {
      await closeSheet(page);
      // The plus is escaped because it belongs to the button's name; bare after ^, it would not be
      // a valid pattern.
      await page.getByRole('button', { name: /^\+ (Добавить долг|Qarz qoʻshish)$/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'product',
    fullPage: true,
    open: async (page) => {
      await closeSheet(page);
      await page.locator('nav a[href="/products"]').click();
      await page.locator('main a[href^="/products/"]', { hasText: '2512 Классик' }).click();
      await page.locator('main section h1').waitFor();
    },
  },
  {
    name: 'product-edit',
    open: async (page) => {
      await page.getByRole('button', { name: /^(Изменить товар|Tovarni oʻzgartirish)$/ }).click();
      await page.getByRole('dialog').waitFor();
    },
  },
  {
    name: 'tag-chat',
    open: async (page) => {
      await closeSheet(page);
      await page.locator('main a[href^="/products/attributes"]').click();
      await page.locator('main ol').waitFor();
    },
  },
];

/** @param {import('playwright').Page} page */
function demoButton(page) {
  // Shared by the step that waits for this button and the one that presses it, so both look for
  // the same names.
  return page.getByRole('button', { name: /Попробовать демо|Demoni sinab koʻrish/ });
}

/** @param {import('playwright').Page} page */
async function closeSheet(page) {
  // Waits until no dialog is left, so the next click does not meet a sheet that is still closing.
  // With none open it returns at once; one that ignores Escape fails the step when the time runs
  // out.
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}
