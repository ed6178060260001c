import { voiceEntryMessagesRu } from './voice-entry-texts';

export const salesVoiceMessagesRu = {
  ...voiceEntryMessagesRu,
  'salesVoice.capability.russianOnly':
    'Распознавание сейчас работает только с русской речью. Товар можно выбрать и вручную.',
  'salesVoice.prompt.title': 'Говорите код или название товара',
  'salesVoice.prompt.examples': 'Например: «2085, 5 штук» или «код 2085, количество 5».',
  'salesVoice.products.preparing': 'Подготавливаю товары для голосового поиска…',
  'salesVoice.empty': 'Сейчас нет доступных товаров для голосового подбора.',

  'salesVoice.state.productsLoading': 'Загружаю товары',
  'salesVoice.state.modelLoading': 'Загружаю модель',
  'salesVoice.state.recognitionPreparing': 'Подготавливаю распознавание',
  'salesVoice.state.processing': 'Обрабатываю',
  'salesVoice.state.listening': 'Слушаю',
  'salesVoice.state.stopped': 'Остановлено',

  'salesVoice.microphone.start': 'Запустить голосовой ввод',
  'salesVoice.microphone.stop': 'Остановить голосовой ввод',
  'salesVoice.microphone.busy': 'Голосовой ввод обрабатывается',

  'salesVoice.model.needsInternet':
    'Для первого запуска нужен интернет: модель распознавания загружается один раз.',
  'salesVoice.model.loading': 'Локальная модель загружается…',
  'salesVoice.model.progressAria': 'Загрузка файла модели {file}',
  'salesVoice.model.progressIndeterminate': 'Загрузка…',

  'salesVoice.transcript.last': 'Последняя фраза',
  'salesVoice.command.query': 'Запрос: {query}',
  'salesVoice.command.queryUnknown': 'не распознан',
  'salesVoice.command.quantity': 'Количество: {quantity}',
  'salesVoice.command.code': 'Код: {code}',
  'salesVoice.command.size': 'Размер: {size}',

  'salesVoice.match.section.recognized': 'Распознанный товар',
  'salesVoice.match.section.closest': 'Самый близкий результат',
  'salesVoice.match.section.requested': 'Запрошенный вариант',
  'salesVoice.match.section.similar': 'Похожие варианты',
  'salesVoice.match.quantity': 'Количество: {quantity}',
  'salesVoice.match.quantityLabel': 'Количество:',
  'salesVoice.match.packEquivalent': '{packs} = {pieces}',
  'salesVoice.match.packMissing': '{packs} (у товара не указана пачка)',
  'salesVoice.match.code': 'Код {code}',
  'salesVoice.match.stockStore': 'В магазине {count}',
  'salesVoice.match.stockStoreLabel': 'В магазине',
  'salesVoice.match.stockWarehouse': 'На складе {count}',
  'salesVoice.match.stockWarehouseLabel': 'На складе',
  'salesVoice.match.noColor': 'Без цвета',
  'salesVoice.match.action.adding': 'Добавляю…',
  'salesVoice.match.action.select': 'Выбрать',
  'salesVoice.match.selectAria':
    'Вариант {position} из {count}. Выбрать товар «{product}». Вариант товара: {variant}. Количество: {quantity}. Уверенность: {confidence}. В магазине: {store}; на складе: {warehouse}.',

  'salesVoice.selection.title': 'Уточните, какой товар вы имели в виду',
  'salesVoice.selection.retry': 'Повторить',
  'salesVoice.unavailable.title': 'Запрошенного варианта нет в наличии',
  'salesVoice.unavailable.description':
    'Выберите другой доступный вариант вручную или назовите его цвет и размер.',
  'salesVoice.notFound.title': 'Товар не найден уверенно',
  'salesVoice.notFound.description':
    'Попробуйте сказать код медленнее или ещё раз назовите часть модели и количество.',
  'salesVoice.quantityRejected.title': 'Количество не распознано',
  'salesVoice.quantityRejected.description':
    'Назовите количество целым числом: не больше {max} штук или пачек. Дробное или большее количество укажите вручную.',

  'salesVoice.added.label': 'Добавлено в черновик',
  'salesVoice.added.summary': '{quantity} • Уверенность {confidence}',

  'salesVoice.error.packMissing':
    'У этого товара не указано количество штук в пачке. Скажите количество в штуках или заполните пачку в карточке товара.',
  'salesVoice.error.addFailed': 'Не удалось добавить товар голосом. Попробуйте ещё раз.',

  'salesVoice.runtime.android': 'Системное распознавание Android',
  'salesVoice.runtime.whisper': 'Whisper base · локально · {size}',
  'salesVoice.runtime.approxMegabytes': '≈{count} МБ',

  'salesVoice.runtime.preparingModel': 'Подготавливаю модель {model}…',
  'salesVoice.runtime.warmingModel': 'Запускаю локальную модель…',
  'salesVoice.runtime.checkingRussian': 'Проверяю поддержку русского распознавания…',
  'salesVoice.runtime.startingAndroidRussian': 'Запускаю распознавание Android на русском языке…',
  'salesVoice.runtime.androidModelDownload': 'Подготавливаю русский языковой пакет…',

  'salesVoice.error.microphonePermission': 'Дайте приложению доступ к микрофону и попробуйте ещё раз.',
  'salesVoice.error.microphoneNotFound':
    'Микрофон на устройстве не найден. Проверьте системные настройки звука.',
  'salesVoice.error.browserUnsupported': 'Браузер не поддерживает доступ к микрофону.',
  'salesVoice.error.recordingUnsupported':
    'На этом устройстве запись с микрофона в приложении не поддерживается.',
  'salesVoice.error.audioUnavailable': 'На устройстве недоступна обработка звука с микрофона.',
  'salesVoice.error.microphoneStart': 'Не удалось запустить микрофон. Нажмите кнопку микрофона ещё раз.',
  'salesVoice.error.audioProcessing': 'Не удалось обработать звук с микрофона.',
  'salesVoice.error.whisper': 'Ошибка локального распознавания речи.',
  'salesVoice.error.nativeAudio': 'Системе не удалось записать звук с микрофона.',
  'salesVoice.error.nativeNetwork':
    'Не удалось использовать русское распознавание речи. Проверьте подключение и языковой пакет.',
  'salesVoice.error.nativeServer': 'Системное распознавание речи временно недоступно.',
  'salesVoice.error.nativeRateLimited': 'Системное распознавание временно ограничило новые попытки.',
  'salesVoice.error.nativeRecognizerUnavailable': 'На устройстве недоступно системное распознавание речи.',
  'salesVoice.error.nativeRussianNotSupported':
    'На устройстве не поддерживается русский язык для распознавания речи.',
  'salesVoice.error.nativeRussianUnavailable':
    'Русский языковой пакет недоступен. Установите русский язык в системных настройках распознавания речи.',
  'salesVoice.error.nativeCannotCheck': 'Android не смог проверить поддержку русского распознавания речи.',
  'salesVoice.error.nativeCannotMonitorDownload': 'Android не смог отследить загрузку языкового пакета.',
  'salesVoice.error.nativeGeneric':
    'Системное распознавание речи завершилось с ошибкой. Проверьте русский язык и повторите попытку.',
};
