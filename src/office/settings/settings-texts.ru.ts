/**
 * Russian texts of the settings page, kept as flat keys that the sections look up through their
 * translators. Some keys are never written out in the components but put together at run time, so
 * a search for the full key may find nothing: PushNotificationsSection builds
 * notifications.status, then a state, then label or description, and each state in its table needs
 * both. Words in braces, such as {field}, are filled in by the caller and must keep their names.
 * The password hint states its minimum length as plain text, apart from the newPasswordMinLength
 * that the form checks, so the two have to be changed together.
 */
export const settingsMessagesRu = {
  'mobileSettings.title': 'Настройки',
  'mobileSettings.owner.kicker': 'Кабинет владельца',
  'mobileSettings.owner.subtitle': 'Аккаунт, оформление, сотрудники и магазины.',
  'mobileSettings.owner.openSettings': 'Настройки',
  'mobileSettings.owner.restartOnboarding': 'Пройти обучение заново',
  'mobileSettings.seller.kicker': 'Аккаунт продавца',
  'mobileSettings.seller.subtitle': 'Аккаунт и оформление приложения.',
  'mobileSettings.reports.title': 'Отчёты',
  'mobileSettings.account.title': 'Аккаунт',
  'mobileSettings.account.role.owner': 'Владелец',
  'mobileSettings.account.role.seller': 'Продавец',
  'mobileSettings.account.demoTitle': 'Демо-режим',
  'mobileSettings.account.demoCaption': 'Примерные данные только на этом телефоне',
  'mobileSettings.account.logout': 'Выйти из аккаунта',
  'mobileSettings.account.logoutHint': 'Перед выходом приложение проверит синхронизацию',
  'mobileSettings.account.demoLogout': 'Выйти из демо',
  'mobileSettings.account.demoLogoutHint': 'Примерные данные удалятся с этого телефона',
  'mobileSettings.password.changeAction': 'Сменить пароль',
  'mobileSettings.password.description': 'Новый пароль будет нужен при следующем входе владельца.',
  'mobileSettings.password.demoHint': 'Недоступно в демо-режиме',
  'mobileSettings.password.title': 'Смена пароля',
  'mobileSettings.password.sheetDescription':
    'Старый пароль перестанет работать сразу после сохранения. Новый понадобится при следующем входе.',
  'mobileSettings.password.currentPlaceholder': 'Введите текущий пароль',
  'mobileSettings.password.newHint': 'Используйте не меньше 8 символов.',
  'mobileSettings.password.confirmPlaceholder': 'Введите новый пароль ещё раз',
  'mobileSettings.password.showField': 'Показать поле «{field}»',
  'mobileSettings.password.hideField': 'Скрыть поле «{field}»',
  'mobileSettings.password.submit': 'Сохранить новый пароль',
  'mobileSettings.password.toastTitle': 'Пароль обновлён',
  'mobileSettings.password.toastDescription': 'Следующий вход выполняйте уже с новым паролем.',
  'mobileSettings.section.notifications.title': 'Уведомления',
  'mobileSettings.notifications.deviceKicker': 'Это устройство',
  'mobileSettings.notifications.title': 'Продажи продавцов',
  'mobileSettings.notifications.description':
    'Владелец получает уведомление только после того, как сервер принял оформленную продавцом продажу. Офлайн-продажа появится после синхронизации.',
  'mobileSettings.notifications.status.checking.label': 'Проверяем устройство',
  'mobileSettings.notifications.status.checking.description':
    'Сверяем разрешение Android и регистрацию устройства.',
  'mobileSettings.notifications.status.registering.label': 'Подключаем',
  'mobileSettings.notifications.status.registering.description':
    'Android получает защищённый токен и связывает его с аккаунтом владельца.',
  'mobileSettings.notifications.status.enabled.label': 'Уведомления включены',
  'mobileSettings.notifications.status.enabled.description':
    'Это устройство будет получать продажи после их подтверждения сервером.',
  'mobileSettings.notifications.status.serverUnconfigured.label': 'Устройство подключено',
  'mobileSettings.notifications.status.serverUnconfigured.description':
    'Нужно завершить настройку Firebase на сервере, прежде чем придёт первый push.',
  'mobileSettings.notifications.status.denied.label': 'Запрещено в Android',
  'mobileSettings.notifications.status.denied.description':
    'Разрешите уведомления для Mabrel в системных настройках Android, затем вернитесь сюда.',
  'mobileSettings.notifications.status.error.label': 'Не удалось подключить',
  'mobileSettings.notifications.status.error.description':
    'Настройки продаж не затронуты. Можно повторить регистрацию устройства.',
  'mobileSettings.notifications.status.prompt.label': 'Не включены',
  'mobileSettings.notifications.status.prompt.description':
    'Android сначала покажет системный запрос. Разрешение можно отозвать в любой момент.',
  'mobileSettings.notifications.enable': 'Включить уведомления',
  'mobileSettings.notifications.retry': 'Проверить снова',
};

/**
 * Texts of the appearance section, kept apart from the settings texts and read through a
 * translator of their own. The last part of a theme key is the theme's value itself, since
 * AppearanceSection builds the key from it; renaming light or dark here would break that lookup.
 */
export const preferencesMessagesRu = {
  'preferences.appearanceLabel': 'Оформление',
  'preferences.themeSelectorLabel': 'Тема интерфейса',
  'preferences.theme.light': 'Светлая',
  'preferences.theme.dark': 'Тёмная',
};

/**
 * Texts of the season section. The month keys end in the month's number from 1 to 12, which
 * SeasonMonthsSection inserts when it builds the key, so March is month.3. The names are short
 * because each stands on a narrow chip. The same short name goes into monthAria together with the
 * season's name, which comes from the product attribute texts and not from here. The text under
 * empty appears beneath a season with no month chosen, a state that can be saved like any other.
 */
export const seasonSettingsMessagesRu = {
  'seasonSettings.title': 'Сезоны',
  'seasonSettings.description':
    'В какие месяцы предлагать товары каждого сезона. Всесезонные предлагаются всегда.',
  'seasonSettings.monthAria': '{month}, {season}',
  'seasonSettings.empty': 'Ни одного месяца: этот сезон предлагаться не будет.',
  'seasonSettings.error': 'Не удалось сохранить. Попробуйте ещё раз.',
  'seasonSettings.month.1': 'янв',
  'seasonSettings.month.2': 'фев',
  'seasonSettings.month.3': 'мар',
  'seasonSettings.month.4': 'апр',
  'seasonSettings.month.5': 'май',
  'seasonSettings.month.6': 'июн',
  'seasonSettings.month.7': 'июл',
  'seasonSettings.month.8': 'авг',
  'seasonSettings.month.9': 'сен',
  'seasonSettings.month.10': 'окт',
  'seasonSettings.month.11': 'ноя',
  'seasonSettings.month.12': 'дек',
};
