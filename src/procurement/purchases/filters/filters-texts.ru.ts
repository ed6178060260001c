export const filtersMessagesRu = {
  'mobileProcurement.period.all': 'всё время',
  'mobileProcurement.period.sevenDays': '7 дней',
  'mobileProcurement.period.thirtyDays': '30 дней',
  'mobileProcurement.period.custom': 'Свой период',
  'mobileProcurement.purchases.filters.action': 'Фильтры',
  'mobileProcurement.purchases.filters.changeLabel': 'Изменить фильтры: {summary}',

  'mobileProcurement.filters.reportTitle': 'Фильтры отчёта',
  'mobileProcurement.filters.purchasesTitle': 'Фильтры закупов',
  'mobileProcurement.filters.description':
    'Поставщик и период применяются к закупам и отчёту по дате заказа.',
  'mobileProcurement.filters.reset': 'Сбросить',
  'mobileProcurement.filters.done': 'Готово',
  'mobileProcurement.filters.supplier': 'Поставщик',
  'mobileProcurement.filters.select': 'Выбрать',
  'mobileProcurement.filters.period': 'Период',

  'mobileProcurement.supplierPicker.title': 'Выбрать поставщика',
  'mobileProcurement.supplierPicker.description': 'Покажем данные только по выбранному поставщику.',
  'mobileProcurement.supplierPicker.searchLabel': 'Поиск поставщика',
  'mobileProcurement.supplierPicker.searchPlaceholder': 'Имя поставщика',
  'mobileProcurement.supplierPicker.notFound': 'Поставщик не найден',
  'mobileProcurement.supplierPicker.notFoundDetail': 'Проверьте написание или выберите всех поставщиков.',

  'mobileProcurement.periodPicker.title': 'Выбрать период',
  'mobileProcurement.periodPicker.description': 'Период применяется по дате заказа закупа.',
  'mobileProcurement.periodPicker.from': 'С',
  'mobileProcurement.periodPicker.to': 'По',
  'mobileProcurement.periodPicker.apply': 'Применить',
  'mobileProcurement.periodPicker.invalid': 'Дата «С» не может быть позже даты «По».',
} as const;
