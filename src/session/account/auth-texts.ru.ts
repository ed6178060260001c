export const authMessagesRu = {
  'auth.brandTagline': 'Учёт · Продажи · Склад',

  'auth.login.title': 'Вход в магазин',
  'auth.login.description': 'Введите данные рабочего аккаунта.',
  'auth.login.mobileEmailLabel': 'Email',
  'auth.login.desktopEmailLabel': 'Рабочий email',
  'auth.login.passwordLabel': 'Пароль',
  'auth.login.passwordPlaceholder': 'Введите пароль',
  'auth.login.showPassword': 'Показать пароль',
  'auth.login.hidePassword': 'Скрыть пароль',
  'auth.login.submit': 'Войти',
  'auth.login.submitting': 'Входим…',
  'auth.login.offlineHint': 'Работа после входа доступна офлайн',
  'auth.login.heldRecords':
    'Неотправленные записи сохранены на телефоне: {count}. Их отправит тот, кто их сделал, или владелец.',
  'auth.login.heldCart': 'Незаконченная продажа сохранена. Если войдёт другой сотрудник, она удалится.',
  'auth.login.heldForms':
    'То, что вводили и не сохранили, ждёт на телефоне. Если войдёт другой сотрудник, оно удалится.',
  'auth.login.demoDivider': 'или',
  'auth.login.demoAction': 'Попробовать демо',
  'auth.login.demoStarting': 'Открываем демо…',
  'auth.login.demoHint': 'Без входа и интернета. Примерные данные хранятся только на этом телефоне.',

  'auth.passwordChange.title': 'Смена временного пароля',
  'auth.passwordChange.description':
    'Задайте постоянный пароль. После сохранения вы сразу вернётесь к работе, а временный пароль перестанет действовать.',
  'auth.passwordChange.account': 'Аккаунт: {email}',
  'auth.passwordChange.accountFallback': 'Сначала задайте новый пароль для этого аккаунта.',
  'auth.passwordChange.currentLabel': 'Текущий пароль',
  'auth.passwordChange.currentDesktopLabel': 'Временный или текущий пароль',
  'auth.passwordChange.currentPlaceholder': 'Введите временный пароль',
  'auth.passwordChange.newLabel': 'Новый пароль',
  'auth.passwordChange.newPlaceholder': 'Минимум 8 символов',
  'auth.passwordChange.spaceAtEnd': 'Пробел в конце',
  'auth.passwordChange.confirmLabel': 'Повторите новый пароль',
  'auth.passwordChange.confirmPlaceholder': 'Повторите новый пароль',
  'auth.passwordChange.mismatch': 'Новый пароль и повтор не совпадают.',
  'auth.passwordChange.sameAsCurrent': 'Новый пароль должен отличаться от текущего.',
  'auth.passwordChange.tooLong': 'Пароль слишком длинный. Сократите его.',
  'auth.passwordChange.submit': 'Сменить пароль',
  'auth.passwordChange.submitting': 'Сохраняем...',
  'auth.passwordChange.logout': 'Выйти из аккаунта',
  'auth.passwordChange.loggingOut': 'Завершаем сессию...',

  'auth.command.loggingIn': 'Входим в аккаунт.',
  'auth.command.loginSuccess': 'Вы вошли в аккаунт.',
  'auth.command.loginFailure': 'Не удалось войти.',
  'auth.command.loggingOut': 'Выходим из аккаунта.',
  'auth.command.logoutFailure': 'Не удалось выйти из аккаунта. Проверьте интернет и попробуйте снова.',
  'auth.command.logoutBlockedTransferDraft':
    'Нельзя выйти, пока не закончен перенос товара. Завершите его или удалите черновик.',
  'auth.command.changingPassword': 'Меняем пароль.',
  'auth.command.passwordSuccess': 'Пароль изменён.',
  'auth.command.passwordFailure': 'Не удалось сменить пароль.',
  'auth.command.passwordChangeBlockedTransferDraft':
    'Нельзя сменить пароль, пока не закончен перенос товара. Завершите его или удалите черновик.',

  'auth.error.invalidCredentials': 'Email или пароль указаны неверно. Проверьте данные и попробуйте снова.',
  'auth.error.oldCredentials':
    'Email или пароль указаны неверно. Если вы недавно меняли пароль, попробуйте новый: он мог сохраниться, хотя ответ сервера не дошёл.',
  'auth.error.currentPasswordInvalid': 'Текущий пароль указан неверно.',
  'auth.error.newPasswordMayHold':
    'Текущий пароль не подходит. Возможно, новый уже сохранился: прошлый раз ответ сервера не дошёл. Введите новый пароль и в поле «Текущий пароль».',
  'auth.error.rateLimited': 'Слишком много попыток. Подождите несколько минут и попробуйте снова.',
  'auth.error.network': 'Не удалось связаться с сервером. Проверьте интернет и попробуйте снова.',
  'auth.error.sessionExpired': 'Сессия истекла. Войдите снова.',
  'auth.error.serviceUnavailable': 'Сервис временно недоступен. Попробуйте позже.',
  'auth.error.logoutBlockedPendingChanges':
    'Нельзя выйти, пока есть несинхронизированные изменения. Сначала смените временный пароль. Затем дождитесь синхронизации или разберите ошибки и повторите выход.',
} as const;
