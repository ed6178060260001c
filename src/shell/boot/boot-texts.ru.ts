export const bootMessagesRu = {
  'boot.brandDetail': 'Учёт и продажи',
  'boot.stageLabel': 'Состояние запуска',
  'boot.heading': 'Готовим магазин к работе',
  'boot.progressLabel': 'Загрузка приложения',
  'boot.footer': 'Экран откроется сам.',

  'boot.status.checkingUpdate': 'Проверяем обновление приложения.',
  'boot.status.preparingWorkspace': 'Подготавливаем локальные данные и подключение к общей базе.',

  'boot.progress.openingLocalDatabase.label': 'Открываем локальную базу',
  'boot.progress.openingLocalDatabase.detail': 'Проверяем сохранённый вход и состояние синхронизации.',
  'boot.progress.upgradingLocalDatabase.label': 'Обновляем базу на телефоне',
  'boot.progress.upgradingLocalDatabase.detail':
    'Это займёт несколько минут. Не закрывайте приложение и не выключайте экран.',
  'boot.progress.preparingFullSnapshot.label': 'Готовим снимок данных',
  'boot.progress.preparingFullSnapshot.detail':
    'Это устройство ещё не синхронизировалось: загрузим с сервера все текущие данные.',
  'boot.progress.refreshingData.label': 'Обновляем данные',
  'boot.progress.refreshingData.detail': 'Получаем последние изменения, прежде чем открыть приложение.',
  'boot.progress.startingFullSync.label': 'Готовим данные',
  'boot.progress.startingFullSync.detail':
    'Загрузим данные на устройство, чтобы можно было работать без интернета.',
  'boot.progress.startingIncrementalSync.label': 'Обновляем данные',
  'boot.progress.startingIncrementalSync.detail': 'Проверяем локальную базу и связь с сервером.',
  'boot.progress.connectingToServer.label': 'Подключаемся к серверу',
  'boot.progress.connectingToServer.detail': 'Проверяем соединение и начинаем загрузку.',
  'boot.progress.connectingToServer.slow':
    'Сервер долго не отвечает. Проверьте интернет: приложение само пробует снова.',
  'boot.progress.pullingData.label': 'Загружаем данные',
  'boot.progress.pullingData.detail': 'Получено записей: {records}. Загружено страниц: {pages}.',
  'boot.progress.applyingData.label': 'Сохраняем данные на устройство',
  'boot.progress.applyingData.detail': 'Сохранено записей: {applied} из {total}.',
  'boot.progress.applyingEmpty.label': 'Сохраняем данные на устройство',
  'boot.progress.applyingEmpty.detail': 'Новых записей на сервере нет. Завершаем подготовку локальной базы.',
  'boot.progress.checkingPendingChanges.label': 'Проверяем изменения',
  'boot.progress.checkingPendingChanges.detail': 'Сохраняем всё, что ещё не отправлено с этого устройства.',
  'boot.progress.complete.label': 'Почти готово',
  'boot.progress.complete.detail': 'Открываем приложение.',
  'boot.progress.authenticating.label': 'Проверяем аккаунт',
  'boot.progress.authenticating.detail': 'Отправляем данные для входа и готовим защищённую сессию.',
  'boot.progress.changingPassword.label': 'Обновляем пароль',
  'boot.progress.changingPassword.detail':
    'После смены пароля заново загружаем на устройство текущие данные бизнеса.',

  'boot.error.heading': 'Не удалось открыть приложение',
  'boot.error.noDiagnostic': 'Не удалось подготовить приложение. Повторите попытку.',
  'boot.error.generic': 'Не удалось подготовить приложение. Технические детали можно скопировать ниже.',
  'boot.error.localDataAfterUpdate':
    'Не удалось открыть локальные данные после обновления. Установите исправленную версию приложения; технические детали можно скопировать ниже.',
  'boot.error.silentDatabase':
    'Телефон не открывает сохранённые данные. Нажмите «Повторить», а если не поможет, перезапустите телефон. Не удаляйте приложение: в нём всё, что ещё не отправлено.',
  'boot.error.blockedStorage':
    'Браузер не даёт приложению хранить данные. В настройках браузера разрешите этому сайту сохранять данные (файлы cookie) и нажмите «Повторить».',
  'boot.error.details': 'Технические детали',
  'boot.error.retry': 'Повторить',
  'boot.error.copy': 'Скопировать',
  'boot.error.copied': 'Ошибка скопирована',
  'boot.error.copyFailed': 'Не удалось скопировать',

  'boot.screenError.heading': 'Экран не открылся',
  'boot.screenError.detail': 'Ваши данные на месте. Проверьте интернет и повторите.',
  'boot.screenError.retrying': 'Открываем…',

  'boot.flavor.openRegister': 'Открываем кассу…',
  'boot.flavor.priceTags': 'Примеряем ценники на товар…',
  'boot.flavor.colors': 'Развешиваем модели по цветам…',
  'boot.flavor.sizes': 'Приводим размеры в порядок…',
  'boot.flavor.stock': 'Раскладываем остатки по полкам…',
  'boot.flavor.drafts': 'Собираем черновики продаж…',
  'boot.flavor.history': 'Листаем историю покупок…',
  'boot.flavor.customers': 'Знакомим клиентов с их покупками…',
  'boot.flavor.payments': 'Подшиваем оплаты к продажам…',
  'boot.flavor.devices': 'Догоняем изменения с других устройств…',
  'boot.flavor.offline': 'Запасаем данные на случай, если пропадёт связь…',
  'boot.flavor.sign': 'Зажигаем вывеску «Mabrel»…',
} as const;
