export const purchaseDetailMessagesRu = {
  'mobilePurchaseDetail.loading.title': 'Загружаем закуп',
  'mobilePurchaseDetail.loading.detail': 'Читаем строки, приходы, недостачи и расчёты по поставщику.',
  'mobilePurchaseDetail.missing.title': 'Закуп не найден',
  'mobilePurchaseDetail.missing.detail': 'Возможно, он был удалён или ещё не загрузился на устройство.',

  'mobilePurchaseDetail.back': 'К закупам',
  'mobilePurchaseDetail.edit': 'Изменить',
  'mobilePurchaseDetail.supplierFallback': 'Поставщик',
  'mobilePurchaseDetail.title': 'Закуп от {date}',
  'mobilePurchaseDetail.archived': 'Архив',
  'mobilePurchaseDetail.archivedNotice': 'Закуп архивирован',
  'mobilePurchaseDetail.supplierAccount': 'Лицевой счёт поставщика',

  'mobilePurchaseDetail.arrival.overdue': 'Просрочено · {date}',
  'mobilePurchaseDetail.arrival.missing': 'Не указана',
  'mobilePurchaseDetail.arrival.change': 'Изменить',
  'mobilePurchaseDetail.arrival.set': 'Указать',

  'mobilePurchaseDetail.metric.ordered': 'Заказано',
  'mobilePurchaseDetail.metric.received': 'Получено',
  'mobilePurchaseDetail.metric.shortage': 'Недостача',
  'mobilePurchaseDetail.metric.corrections': 'Корректировки',

  'mobilePurchaseDetail.sync.eyebrow': 'Нужна синхронизация',
  'mobilePurchaseDetail.sync.title': 'Изменение закупа не сохранилось',
  'mobilePurchaseDetail.sync.detail':
    'Верните подтверждённую версию сервера. После этого ниже станет доступно безопасное удаление или архивирование.',
  'mobilePurchaseDetail.sync.rejected': 'Сервер отклонил локальное изменение.',
  'mobilePurchaseDetail.sync.manual':
    'Эта команда требует ручной сверки владельцем в открытой диагностике синхронизации.',
  'mobilePurchaseDetail.sync.restoring': 'Восстанавливаем закуп…',
  'mobilePurchaseDetail.sync.restore': 'Вернуть закуп к данным сервера',
  'mobilePurchaseDetail.sync.restoreTitle': 'Вернуть данные сервера?',
  'mobilePurchaseDetail.sync.restoreDescription':
    'Несохранённые записи исчезнут с телефона. То, что вводили в форме закупа или приёма, останется в ней; остальное придётся ввести заново.',
  'mobilePurchaseDetail.sync.restoreConfirm': 'Вернуть',

  'mobilePurchaseDetail.lines.searchLabel': 'Поиск по строкам закупа',
  'mobilePurchaseDetail.lines.searchPlaceholder': 'Поиск по строкам…',
  'mobilePurchaseDetail.lines.emptyTitle': 'Строки не найдены',
  'mobilePurchaseDetail.lines.emptyDetail': 'Попробуйте изменить поисковый запрос.',

  'mobilePurchaseDetail.delete.archived': 'Архивный закуп хранится как аудиторская запись и не удаляется.',
  'mobilePurchaseDetail.delete.sync': 'Сначала восстановите серверные данные этого закупа.',
  'mobilePurchaseDetail.delete.historical':
    'Исторический закуп является частью учётной истории и не удаляется.',
  'mobilePurchaseDetail.delete.cargo': 'Сначала снимите все строки этого закупа из карго.',
  'mobilePurchaseDetail.delete.accounting':
    'Закуп с приёмкой, недостачей или корректировкой нельзя стирать. Ниже его можно безопасно убрать из работы, сохранив аудит.',

  'mobilePurchaseDetail.archive.checking': 'Проверяем, готов ли сервер безопасно архивировать закуп.',
  'mobilePurchaseDetail.archive.updateRequired':
    'Архивирование включится после обязательного обновления всех устройств до версии {version}. Это защищает закуп от повторной приёмки на старом клиенте.',
  'mobilePurchaseDetail.archive.unavailable':
    'Не удалось проверить готовность сервера. Проверьте подключение и откройте закуп снова.',
  'mobilePurchaseDetail.archive.title': 'Убрать закуп из работы?',
  'mobilePurchaseDetail.archive.description':
    'Приёмка, её аннулирование и складские движения останутся в аудите. Закуп исчезнет только из рабочих очередей.',
  'mobilePurchaseDetail.archive.submit': 'Убрать закуп',
  'mobilePurchaseDetail.archive.pending': 'Исправляем…',
  'mobilePurchaseDetail.archive.treatment': 'Что сделать с суммой поставщика',
  'mobilePurchaseDetail.archive.offsetTitle': 'Ошибочный дубль — обнулить сумму',
  'mobilePurchaseDetail.archive.offsetBlocked':
    'Сначала исправьте действующие приёмки и количественные корректировки: склад должен быть возвращён в исходное состояние до обнуления суммы.',
  'mobilePurchaseDetail.archive.alreadyZero': 'Сумма этого закупа уже равна нулю; будет создан только архив.',
  'mobilePurchaseDetail.archive.offsetAmount':
    'Будет добавлена явная компенсация на {amount}. Оплаты поставщику не изменятся.',
  'mobilePurchaseDetail.archive.preserveTitle': 'Заказ был реальным — сохранить сумму',
  'mobilePurchaseDetail.archive.preserveDetail':
    'Закуп уйдёт из работы, но останется в расчётах и пожизненных итогах поставщика.',
  'mobilePurchaseDetail.archive.reason': 'Причина',
  'mobilePurchaseDetail.archive.reasonPlaceholder': 'Например: дубль после ошибки синхронизации',

  'mobilePurchaseDetail.lock.historical': 'Исторический закуп',
  'mobilePurchaseDetail.lock.history': 'Есть история',
  'mobilePurchaseDetail.lock.cargo': 'В карго',

  'mobilePurchaseDetail.line.hasNote': 'Есть заметка',
  'mobilePurchaseDetail.line.note': 'Заметка: {note}',
  'mobilePurchaseDetail.line.packPrice': '{packSize} шт./пачка · {price}/шт.',
  'mobilePurchaseDetail.line.remaining': 'осталось',
  'mobilePurchaseDetail.line.inCargo': 'В карго',
  'mobilePurchaseDetail.line.mergedWarning':
    'Строка связана с объединённым товаром. Перед приёмкой выберите основной товар каталога.',
  'mobilePurchaseDetail.line.fixCatalogLink': 'Исправить связь товара',
  'mobilePurchaseDetail.line.removeFromCargoFirst':
    'Сначала снимите строку из карго, затем вернитесь сюда и выберите основной товар.',
  'mobilePurchaseDetail.line.accountingLocked':
    'Учётную строку менять нельзя. Создайте новый закуп с основным товаром для непринятого остатка.',
  'mobilePurchaseDetail.line.goCargo': 'Перейти к карго',
  'mobilePurchaseDetail.line.goReceiving': 'Перейти к приёмке',

  'mobilePurchaseDetail.history.title': 'История строки',
  'mobilePurchaseDetail.history.receipts': 'Приёмки',
  'mobilePurchaseDetail.history.shortages': 'Недостачи',
  'mobilePurchaseDetail.history.corrections': 'Корректировки',
  'mobilePurchaseDetail.history.receiptAria': 'Подробнее о приёме {date}, {quantity}',
  'mobilePurchaseDetail.history.receiptRow': '{date} · {quantity} · {cost}/шт.',
  'mobilePurchaseDetail.history.voided': 'Аннулировано',
  'mobilePurchaseDetail.history.allDetails': 'Все детали',
  'mobilePurchaseDetail.history.void': 'Аннулировать',
  'mobilePurchaseDetail.history.shortageRow': '{date} · Недостача {quantity}',
  'mobilePurchaseDetail.history.correction': 'Корректировка',

  'mobilePurchaseDetail.actions.title': 'Действия со строкой',
  'mobilePurchaseDetail.actions.syncBlocked': 'Недоступно до синхронизации',
  'mobilePurchaseDetail.actions.correctOrDelete': 'Корректировка или удаление',
  'mobilePurchaseDetail.actions.correct': 'Корректировка',
  'mobilePurchaseDetail.actions.deleteLine': 'Удалить строку',
  'mobilePurchaseDetail.actions.deleteUnavailable':
    'Удаление недоступно: по строке уже есть приёмка, недостача, корректировка или карго.',

  'mobilePurchaseDetail.timeline.title': 'Хронология ({count})',
  'mobilePurchaseDetail.timeline.detail': 'События закупа и все оплаты этому поставщику в порядке времени.',
  'mobilePurchaseDetail.timeline.purchaseCreated': 'Создана закупка',
  'mobilePurchaseDetail.timeline.ordered': 'Заказано {quantity}',
  'mobilePurchaseDetail.timeline.receipt': 'Приёмка',
  'mobilePurchaseDetail.timeline.receiptVoided': 'Приёмка (аннулирована)',
  'mobilePurchaseDetail.timeline.receiptDetail': '{quantity} · себестоимость {cost}',
  'mobilePurchaseDetail.timeline.shortage': 'Недостача',
  'mobilePurchaseDetail.timeline.shortageVoided': 'Недостача (аннулирована)',
  'mobilePurchaseDetail.timeline.correction': 'Корректировка',
  'mobilePurchaseDetail.timeline.payment': 'Оплата поставщику',
  'mobilePurchaseDetail.timeline.paymentReversal': 'Сторно оплаты поставщику',

  'mobilePurchaseDetail.cleanup.title': 'Исправить или убрать закуп',
  'mobilePurchaseDetail.cleanup.syncFirst': 'Сначала восстановить серверные данные',
  'mobilePurchaseDetail.cleanup.deleteNoHistory': 'Удалить без учётной истории',
  'mobilePurchaseDetail.cleanup.archived': 'Закуп уже убран из работы',
  'mobilePurchaseDetail.cleanup.archive': 'Сохранить аудит и убрать из рабочих очередей',
  'mobilePurchaseDetail.cleanup.deleteDetail':
    'Удаление используется только если закуп завели ошибочно и по нему ещё нет приёмки, недостачи, корректировки или карго.',
  'mobilePurchaseDetail.cleanup.delete': 'Удалить ошибочный закуп',
  'mobilePurchaseDetail.cleanup.archiveButton': 'Убрать закуп из работы',
  'mobilePurchaseDetail.cleanup.cargoFirst': 'Для архива сначала снимите непринятые позиции из карго.',

  'mobilePurchaseDetail.receipt.void': 'Аннулировать приём',

  'mobilePurchaseDetail.confirm.deletePurchaseTitle': 'Удалить закуп?',
  'mobilePurchaseDetail.confirm.deletePurchaseDescription':
    'Закуп и все его строки без учётной истории будут удалены.',
  'mobilePurchaseDetail.confirm.irreversible': 'Это действие нельзя отменить.',
  'mobilePurchaseDetail.confirm.deletePurchase': 'Удалить закуп',
  'mobilePurchaseDetail.confirm.deleteLineTitle': 'Удалить строку?',
  'mobilePurchaseDetail.confirm.thisLine': 'эту строку',
  'mobilePurchaseDetail.confirm.deleteLineDescription': '«{line}» исчезнет из этого закупа.',
  'mobilePurchaseDetail.confirm.lineProtectedImpact': 'Принятые строки, карго и режим закупа не изменятся.',
  'mobilePurchaseDetail.confirm.lineImpact': 'Остальные строки закупа сохранятся без изменений.',
  'mobilePurchaseDetail.confirm.deleteLine': 'Удалить строку',
  'mobilePurchaseDetail.confirm.deleteShortageTitle': 'Удалить недостачу?',
  'mobilePurchaseDetail.confirm.deleteShortageDescription':
    'Запись о недостаче будет удалена из истории строки.',
  'mobilePurchaseDetail.confirm.deleteShortageImpact':
    'Проверьте остаток ожидаемого количества после удаления.',
  'mobilePurchaseDetail.confirm.paidShortageImpact':
    'После удаления проверьте счёт поставщика: найденные штуки могут посчитаться дважды.',
  'mobilePurchaseDetail.confirm.deleteShortage': 'Удалить недостачу',
  'mobilePurchaseDetail.confirm.voidReceiptTitle': 'Аннулировать приёмку?',
  'mobilePurchaseDetail.confirm.voidReceiptDescription':
    'Приёмка останется в истории с отметкой об аннулировании.',
  'mobilePurchaseDetail.confirm.voidReceiptImpact': 'Связанное складское движение будет отменено.',
  'mobilePurchaseDetail.confirm.voidReceipt': 'Аннулировать',
  'mobilePurchaseDetail.confirm.impact': 'Последствие',
  'mobilePurchaseDetail.confirm.pending': 'Выполняем…',
  'mobilePurchaseDetail.confirm.cancel': 'Отмена',

  'mobilePurchaseDetail.correction.title': 'Корректировка: {product}',
  'mobilePurchaseDetail.correction.description':
    'Укажите только разницу: со знаком плюс для добавления и минус для уменьшения.',
  'mobilePurchaseDetail.correction.quantity': 'Изменение количества, шт.',
  'mobilePurchaseDetail.correction.amount': 'Изменение суммы ({currency})',
  'mobilePurchaseDetail.correction.changeSign': 'Сменить знак',
  'mobilePurchaseDetail.correction.amountMissing':
    'Нашлись ещё штуки? Впишите и сумму: {amount}. Иначе их не будет в счёте поставщика.',
  'mobilePurchaseDetail.correction.amountStays':
    'Приняли по ошибке? Впишите и сумму: {amount}. Иначе эти штуки останутся в счёте поставщика, а при новой приёмке посчитаются дважды.',

  'mobilePurchaseDetail.common.date': 'Дата',
  'mobilePurchaseDetail.common.location': 'Локация',
  'mobilePurchaseDetail.common.selectLocation': 'Выберите локацию',

  'mobilePurchaseDetail.edit.title': 'Редактировать закуп',
  'mobilePurchaseDetail.edit.description':
    'Строки с приёмкой, недостачей, корректировкой или карго защищены от изменения учётных полей.',
  'mobilePurchaseDetail.edit.supplier': 'Поставщик',
  'mobilePurchaseDetail.edit.mode': 'Режим',
  'mobilePurchaseDetail.edit.historicalLocked':
    'Исторический закуп зафиксирован. Можно изменить только заметки.',
  'mobilePurchaseDetail.edit.operationalLocked':
    'Поставщик, режим и дата зафиксированы: по закупу уже есть приёмка, недостача, корректировка или карго. Строки без истории можно удалить.',
  'mobilePurchaseDetail.edit.orderDate': 'Дата заказа',
  'mobilePurchaseDetail.edit.deleteLine': 'Удалить только эту строку',
  'mobilePurchaseDetail.edit.refused': 'Ваше изменение не сохранилось: {changes}.',
  'mobilePurchaseDetail.edit.lineRemoval': 'удаление строки',
  'mobilePurchaseDetail.edit.instead.history':
    'Заказ уже не изменить: по строке есть история. Что придёт сверх него, укажите при приёмке, нехватку запишите через «Недостача», другую сумму или ошибку в принятом — через «Корректировка».',
  'mobilePurchaseDetail.edit.instead.cargo':
    'Строка уже в карго. Чтобы изменить заказ, сначала снимите её оттуда.',
  'mobilePurchaseDetail.edit.instead.historical':
    'Закуп уже исторический. Другую сумму запишите через «Корректировка».',
  'mobilePurchaseDetail.edit.lineGone':
    'Эту строку уже удалили на другом телефоне. Если сохранить закуп, она вернётся.',

  'mobilePurchaseDetail.error.saveEdit': 'Не удалось сохранить закупку.',
  'mobilePurchaseDetail.error.saveCorrection': 'Не удалось сохранить корректировку.',
  'mobilePurchaseDetail.error.archive': 'Не удалось архивировать закуп.',
  'mobilePurchaseDetail.error.restore':
    'Не удалось восстановить данные сервера. Проверьте интернет и повторите.',
  'mobilePurchaseDetail.error.lineChanged': 'Строка уже изменена. Закройте окно и проверьте закуп ещё раз.',
  'mobilePurchaseDetail.error.deletePurchase': 'Не удалось удалить закуп.',
  'mobilePurchaseDetail.error.deleteLine': 'Не удалось удалить строку закупа.',
  'mobilePurchaseDetail.error.deleteShortage': 'Не удалось удалить недостачу.',
  'mobilePurchaseDetail.error.voidReceipt': 'Не удалось аннулировать приёмку.',
} as const;
