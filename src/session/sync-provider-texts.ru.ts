export const syncProviderMessagesRu = {
  'syncProvider.error.sessionExpired': 'Сессия истекла. Войдите снова, чтобы продолжить работу.',
  'syncProvider.error.remoteConfigUnavailable':
    'Не удалось подключить приложение к общей базе. Установите последнюю APK-версию или обратитесь к поддержке.',
  'syncProvider.error.syncFailed': 'Не удалось синхронизировать данные.',
  'syncProvider.error.localOwnershipFailed': 'Не удалось безопасно загрузить данные текущего бизнеса.',
  'syncProvider.error.bootstrapFailed': 'Не удалось подготовить приложение.',
  'syncProvider.error.refreshFailed': 'Не удалось обновить данные.',
  'syncProvider.error.loginFailed': 'Не удалось войти.',
  'syncProvider.error.passwordChangedLoadFailed': 'Пароль уже изменён, но не удалось загрузить данные.',
  'syncProvider.error.passwordChangedLoadFailedWithDetail':
    'Пароль уже изменён, но не удалось загрузить данные: {detail}',
  'syncProvider.error.passwordChangeFailed': 'Не удалось сменить пароль.',
  'syncProvider.error.logoutFailed': 'Не удалось выйти из аккаунта. Проверьте интернет и попробуйте ещё раз.',
  'syncProvider.error.phoneDemoUnsynced':
    'На телефоне есть изменения аккаунта, которые ещё не отправлены. Войдите в аккаунт и дождитесь синхронизации, потом откройте демо.',
  'syncProvider.error.unsentOfColleague':
    'На этом телефоне остались неотправленные записи. Их сделал сотрудник: {name}. Сначала пусть войдёт этот сотрудник или владелец магазина.',
  'syncProvider.error.unsentOfSomeColleague':
    'На этом телефоне остались неотправленные записи другого сотрудника. Сначала пусть войдёт этот сотрудник или владелец магазина.',
  'syncProvider.error.unsentOfStranger':
    'На этом телефоне остались неотправленные записи другого аккаунта. Сначала пусть войдёт тот, кто их сделал.',
  'syncProvider.error.storageFull':
    'На телефоне закончилось место. Удалите ненужные фото, видео или приложения и повторите.',
  'syncProvider.error.phoneDemoFailed': 'Не удалось открыть демо.',
} as const;
