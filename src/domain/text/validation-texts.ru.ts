export const validationMessagesRu = {
  'saleDraft.returnCorrection': 'Возврат нельзя использовать как черновик исправления продажи.',
  'transferDraft.sameLocation': 'Источник и назначение строки переноса должны отличаться.',
  'transferDraft.pickedExceedsPlanned': 'Собранное количество не может быть больше планового.',
  'warehouseMap.cellOutOfBounds': 'Ячейка карты склада выходит за размер уровня.',
  'warehouseMap.duplicateCoordinates': 'В карте склада есть повторяющиеся координаты ячеек.',
  'warehouseMap.duplicateVariant': 'Один товар не должен повторяться в одной ячейке карты.',
  'warehouseMap.blockedCellHasVariant': 'В проходе или пустом месте нельзя хранить товар.',
  'warehouseMap.capacityExceeded': 'На карте склада нельзя разместить больше {limit} товарных позиций.',
  'purchaseLine.totalOutOfRange': 'Итоговая сумма позиции закупа выходит за допустимый диапазон.',
  tooManyRows: 'Слишком много строк: помещается не больше {limit}. Остальные внесите отдельно.',
  generic: 'Данные заполнены некорректно. Проверьте поля и повторите действие.',
} as const;
