export const appShellTextsRu = {
  'appShell.header.reports': 'Отчёты',
  'appShell.header.settings': 'Настройки',
  'appShell.store.selectedFallback': 'Магазин выбран',
  'appShell.store.notConfigured': 'Магазин не настроен',
  'appShell.store.notSelected': 'Магазин не выбран',
  'appShell.store.notAssigned': 'Магазин не назначен',
  'appShell.store.currentAndSwitch': 'Текущий магазин: {store}. Переключить магазин',
  'appShell.store.currentPrefix': 'Сейчас:',
  'appShell.store.change': 'Сменить',
  'appShell.storeSwitcher.title': 'Магазин',
  'appShell.storeSwitcher.description':
    'Сейчас работает: {store}. Выберите другой магазин для POS, Сегодня, отчетов и складских операций на этом устройстве.',
  'appShell.storeSwitcher.draftWarning': 'Сначала завершите или удалите активный чек в текущем магазине.',
  'appShell.storeSwitcher.confirmTitle': 'Переключить на «{store}»?',
  'appShell.storeSwitcher.confirmDescription':
    'POS, Сегодня, отчеты и складские операции на этом устройстве будут работать с выбранным магазином.',
  'appShell.storeSwitcher.stay': 'Остаться',
  'appShell.storeSwitcher.confirm': 'Переключить',
  'appShell.storeSwitcher.switching': 'Переключаем…',
  'appShell.storeSwitcher.selectedAria': '{store}, выбран сейчас',
  'appShell.storeSwitcher.switchAria': 'Переключить на {store}',
  'appShell.storeSwitcher.selectedLabel': 'Выбран сейчас',
  'appShell.storeSwitcher.currentBadge': 'Сейчас',
  'appShell.storeSwitcher.error.selectFailed': 'Не удалось выбрать магазин.',
  'appShell.storeSwitcher.error.draftBlocked':
    'Завершите или удалите активный чек перед переключением магазина.',
  'appShell.storeSwitcher.error.draftCheckFailed':
    'Не удалось проверить активный чек. Магазин не переключён.',
  'appShell.storeSwitcher.error.switchFailed': 'Не удалось переключить магазин.',
  'appShell.exit.title': 'Закрыть приложение?',
  'appShell.exit.description':
    'Нажмите кнопку назад ещё раз или подтвердите выход, если работа уже завершена.',
  'appShell.exit.cancel': 'Отмена',
  'appShell.exit.confirm': 'Да, выйти',
  'appShell.exit.detail':
    'На главной странице раздела приложение больше не закрывается сразу по кнопке назад.',
  'appShell.logout.title': 'Выйти из аккаунта?',
  'appShell.logout.description':
    'Вы вернётесь на экран входа. Перед выходом приложение проверит синхронизацию.',
  'appShell.logout.stay': 'Остаться',
  'appShell.logout.loggingOut': 'Выходим…',
  'appShell.logout.confirm': 'Да, выйти',
  'appShell.logout.checking': 'Проверяем данные и завершаем сеанс. Это может занять несколько секунд.',
  'appShell.logout.unsynced':
    'Если остались неотправленные изменения, приложение сохранит их на устройстве и остановит выход.',
  'appShell.logout.openCart': 'Незаконченный черновик удалится:',
  'appShell.logout.openCarts': 'Незаконченные черновики удалятся:',
  'appShell.logout.unsavedForms': 'То, что вы ввели и не сохранили, удалится.',
  'appShell.logout.errorFallback': 'Не удалось выйти из аккаунта. Проверьте интернет и попробуйте ещё раз.',
  'appShell.logout.errorPendingChanges':
    'На устройстве есть неотправленные изменения, поэтому выйти нельзя. Дождитесь синхронизации или разберите ошибки синхронизации и повторите выход.',
  'appShell.logout.errorTitle': 'Не удалось выйти',
  'appShell.logout.checkSync': 'Проверить синхронизацию',
  'appShell.logout.retrying': 'Повторяем…',
  'appShell.logout.retry': 'Повторить выход',
  'appShell.logout.errorDetail':
    'Сессия и несинхронизированные данные сохранены. Устраните причину и повторите выход.',
  'appShell.logout.demoTitle': 'Выйти из демо?',
  'appShell.logout.demoDescription':
    'Примерные данные удалятся с этого телефона. Вы вернётесь на экран входа.',
  'appShell.logout.demoConfirm': 'Выйти из демо',
  'appShell.demo.label': 'Демо',
  'appShell.demo.detail': 'данные только на этом телефоне',
  'appShell.demo.exit': 'Выйти',
  'appShell.demo.ariaLabel': 'Демо-режим: данные только на этом телефоне. Выйти из демо',
} as const;
