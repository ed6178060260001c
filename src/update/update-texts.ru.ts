import { requiredUpdateMessageRu } from '../sync/server/required-update';

export const updateMessagesRu = {
  'update.eyebrow': 'Обновление',
  'update.requiredTitle': 'Нужна новая версия',
  'update.requiredMessage': requiredUpdateMessageRu,
  'update.unsentChanges':
    'На телефоне есть изменения аккаунта, которые ещё не отправлены. Не удаляйте приложение.',
  'update.highlightsTitle': 'Что нового',
  'update.highlightsUnavailable': 'Подробности этой версии пока недоступны на выбранном языке.',
  'update.moreHighlights.one': 'Ещё {count} изменение',
  'update.moreHighlights.few': 'Ещё {count} изменения',
  'update.moreHighlights.many': 'Ещё {count} изменений',
  'update.downloadProgressLabel': 'Загрузка обновления',
  'update.downloadProgressValue': 'Загружено: {progress}%',
  'update.downloadProgressIndeterminate': 'Загрузка началась',
  'update.errorCode': 'Код ошибки: {code}',
  'update.linkUnavailable': 'Ссылка на обновление пока недоступна. Сообщите владельцу.',
  'update.manualHelp': 'Если автоматическое обновление не работает, скачайте файл через браузер.',
  'update.manualAction': 'Скачать вручную через браузер',
  'update.action.webUpdating': 'Обновляем web-версию…',
  'update.action.webRetry': 'Повторить обновление',
  'update.action.webStart': 'Обновить web-версию',
  'update.action.apkDownloadingWithProgress': 'Скачиваем обновление… {progress}%',
  'update.action.apkDownloading': 'Скачиваем обновление…',
  'update.action.apkPermission': 'Разрешите установку…',
  'update.action.apkOpeningInstaller': 'Открываем установку…',
  'update.action.apkRetry': 'Повторить обновление',
  'update.action.apkStart': 'Скачать обновление',
  'update.optional.webAvailableTitle': 'Доступна новая web-версия',
  'update.optional.webAvailableDetail':
    'Обновите приложение, чтобы получить последние исправления. Открытые черновики сохранятся.',
  'update.optional.webProgressTitle': 'Обновляем web-версию',
  'update.optional.webProgressDetail':
    'Когда обновление будет готово, страница перезагрузится автоматически.',
  'update.optional.webErrorTitle': 'Ошибка обновления web-версии',
  'update.optional.apkProgressTitle': 'Подождите — обновление скачивается',
  'update.optional.apkProgressDetail':
    'Ничего нажимать не нужно. После загрузки окно установки откроется само.',
  'update.optional.permissionTitle': 'Нужно разрешение Android',
  'update.optional.permissionDetail':
    'Разрешите установку из этого приложения в настройках Android. После возврата установка продолжится.',
  'update.optional.installerTitle': 'Открываем установку',
  'update.optional.installerDetail': 'Подтвердите установку в системном окне Android.',
  'update.optional.retryHint': 'Нажмите значок ещё раз, чтобы повторить.',
  'update.optional.dismissError': 'Скрыть ошибку обновления',
  'update.releaseNotes.confirm': 'Понятно',
  'update.releaseNotes.close': 'Закрыть',
  'update.error.web': 'Не удалось обновить web-версию. Проверьте интернет и попробуйте ещё раз.',
  'update.error.download':
    'Не удалось скачать обновление. Проверьте интернет и свободное место на устройстве, затем повторите попытку.',
  'update.error.downloadUnavailable':
    'Android не смог подготовить загрузку обновления. Перезапустите приложение и повторите попытку.',
  'update.error.interrupted': 'Обновление было прервано. Повторите попытку.',
  'update.error.preparation':
    'Не удалось подготовить обновление. Перезапустите приложение и повторите попытку.',
  'update.error.permission':
    'Android не разрешил установить обновление. Повторите попытку и включите разрешение.',
  'update.error.permissionSettings':
    'Не удалось открыть настройки разрешения Android. Откройте их вручную и разрешите установку.',
  'update.error.package': 'Файл обновления не прошёл проверку и не был установлен. Повторите попытку.',
  'update.error.installer': 'Не удалось открыть системную установку Android.',
  'update.error.timeout':
    'Приложение не ответило на запрос обновления. Повторите попытку или скачайте файл через браузер.',
  'update.error.generic':
    'Не удалось скачать или открыть обновление. Проверьте интернет и попробуйте ещё раз.',
} as const;
