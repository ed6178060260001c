export const cargoMessagesRu = {
  'mobileProcurement.cargo.editTitle': 'Изменить карго',
  'mobileProcurement.cargo.newTitle': 'Новое карго',
  'mobileProcurement.cargo.savedElsewhere': 'Это карго уже сохранено в другом окне.',
  'mobileProcurement.cargo.formDescription':
    'Объедините товары, которые физически едут в одном мешке или прессе.',
  'mobileProcurement.cargo.addProduct': 'Добавить товар',
  'mobileProcurement.cargo.parameters': 'Параметры карго',
  'mobileProcurement.field.type': 'Тип',
  'mobileProcurement.cargo.name': 'Название / номер',
  'mobileProcurement.cargo.arrival': 'Примерная дата прибытия',
  'mobileProcurement.cargo.costUsd': 'Стоимость карго (USD)',

  'mobileProcurement.cargo.formEmpty': 'Карго пока пустое',
  'mobileProcurement.cargo.formEmptyHint': 'Выберите позиции к приёмке из одного мешка или пресса.',
  'mobileProcurement.cargo.alreadyReceived': 'Уже принято',
  'mobileProcurement.cargo.reserved': 'В карго: {pieces}',
  'mobileProcurement.action.remove': 'Убрать',
  'mobileProcurement.cargo.available': 'Можно добавить: {pieces}',
  'mobileProcurement.cargo.remainingField': 'Остаток в карго',
  'mobileProcurement.cargo.quantityField': 'Количество в карго',
  'mobileProcurement.cargo.lockedHint':
    'Этот товар уже полностью принят и оставлен здесь только для истории.',
  'mobileProcurement.cargo.summaryAllocated': '{pieces} в карго',

  'mobileProcurement.cargo.pickerTitle': 'Добавить товар в карго',
  'mobileProcurement.cargo.pickerDescription':
    'Показываем только остаток, который ещё не распределён по карго.',
  'mobileProcurement.cargo.pickerSearchLabel': 'Поиск товара для карго',
  'mobileProcurement.cargo.pickerSearchPlaceholder': 'Товар или поставщик',
  'mobileProcurement.cargo.none': 'Без карго',
  'mobileProcurement.cargo.add': 'добавить',
  'mobileProcurement.cargo.pickerEmpty': 'Подходящих товаров без карго не найдено',
  'mobileProcurement.error.saveCargo': 'Не удалось сохранить карго.',
} as const;
