export const catalogPickerMessagesRu = {
  'mobileProcurementProductPicker.title': 'Выбрать из каталога',
  'mobileProcurementProductPicker.description':
    'Подставим название и тип товара. Количество, цвет и цену вы укажете в строке закупа.',
  'mobileProcurementProductPicker.search.label': 'Поиск по каталогу',
  'mobileProcurementProductPicker.search.placeholder': 'Введи часть названия или бренда',
  'mobileProcurementProductPicker.found.one': 'Найден 1 товар',
  'mobileProcurementProductPicker.found.many': 'Найдено: {count}',
  'mobileProcurementProductPicker.visibleLimit': 'Показаны первые {limit}',
  'mobileProcurementProductPicker.empty.title': 'Ничего не найдено',
  'mobileProcurementProductPicker.empty.description': 'Проверьте запрос или введите новый товар вручную.',
  'mobileProcurementProductPicker.categoryFallback': 'Без типа / бренда',
  'mobileProcurementProductPicker.footer.manualEntry': 'Ввести товар вручную',
};
