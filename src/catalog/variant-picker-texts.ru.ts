export const variantPickerMessagesRu = {
  'sales.variantPicker.title.add': 'Добавить товар',
  'sales.variantPicker.title.return': 'Добавить товар для возврата',
  'sales.variantPicker.search.label': 'Поиск товаров',
  'sales.variantPicker.search.placeholder': 'Поиск по типу, бренду, названию, цвету или размеру',
  'sales.variantPicker.error.title': 'Товар не добавлен',
  'sales.variantPicker.error.addFailed': 'Не удалось добавить товар в черновик. Попробуйте ещё раз.',
  'sales.variantPicker.missingPack.ownerAction': 'Указать пачку',
  'sales.variantPicker.missingPack.sellerStatus': 'Добавится 1 шт.',
  'sales.variantPicker.missingPack.ownerOnSelect': 'Укажите пачку при выборе',
  'sales.variantPicker.missingPack.sellerHelp':
    'Если пачка не указана, товар добавится в продажу как 1 штука.',
  'sales.variantPicker.price': 'Цена: {value}/шт',
  'sales.variantPicker.cost': 'Себестоимость: {value}/шт',
  'sales.variantPicker.empty': 'Товары не найдены',
  'sales.variantPicker.empty.inStockOnly': 'Здесь видно только то, что есть в остатке.',
  'sales.variantPicker.empty.toProducts': 'К товарам',
  'sales.variantPicker.loading': 'Товары загружаются…',
  'sales.variantPicker.adding': 'Товар добавляется…',
  'sales.variantPicker.noColor': 'Без цвета',
  'sales.variantPicker.noSize': 'Без размера',
  'sales.variantPicker.stock.store': 'В магазине {count} шт',
  'sales.variantPicker.stock.warehouse': 'На складе {count} шт',
  'sales.variantPicker.productAction.available':
    'Добавить товар «{product}». В магазине {storeCount} шт; на складе {warehouseCount} шт.',
  'sales.variantPicker.productAction.missingPackOwner':
    'Добавить товар «{product}» и указать пачку. В магазине {storeCount} шт; на складе {warehouseCount} шт.',
  'sales.variantPicker.productAction.missingPackSeller':
    'Добавить товар «{product}». Пачка не указана, добавится 1 штука. В магазине {storeCount} шт; на складе {warehouseCount} шт.',
  'sales.variantPicker.colorAction.available':
    'Добавить товар «{product}», вариант «{variant}». В магазине {storeCount} шт; на складе {warehouseCount} шт.',
  'sales.variantPicker.colorAction.missingPackOwner':
    'Добавить товар «{product}», вариант «{variant}» и указать пачку. В магазине {storeCount} шт; на складе {warehouseCount} шт.',
  'sales.variantPicker.colorAction.missingPackSeller':
    'Добавить товар «{product}», вариант «{variant}». Пачка не указана, добавится 1 штука. В магазине {storeCount} шт; на складе {warehouseCount} шт.',
  'sales.variantPicker.colorAction.unavailableStock':
    'Товар «{product}», вариант «{variant}» недоступен: остаток закончился. В магазине {storeCount} шт; на складе {warehouseCount} шт.',
  'sales.variantPicker.packEntry.title': 'Укажите пачку',
  'sales.variantPicker.packEntry.description.sale':
    'Сохраним количество штук в пачке для этого товара и сразу добавим одну пачку в продажу.',
  'sales.variantPicker.packEntry.description.return':
    'Сохраним количество штук в пачке для этого товара и сразу добавим одну пачку в возврат.',
  'sales.variantPicker.packEntry.description.persisted':
    'Пачка сохранена. Осталось добавить товар в черновик.',
  'sales.variantPicker.packEntry.label': 'Штук в пачке',
  'sales.variantPicker.packEntry.placeholder': 'Например, 12',
  'sales.variantPicker.packEntry.action.cancel': 'Отмена',
  'sales.variantPicker.packEntry.action.add': 'Добавить пачку',
  'sales.variantPicker.packEntry.action.addProduct': 'Добавить товар',
  'sales.variantPicker.packEntry.action.saving': 'Сохраняем…',
  'sales.variantPicker.packEntry.error.invalidQuantity': 'Укажите количество штук в пачке.',
  'sales.variantPicker.packEntry.error.packSaveFailed': 'Не удалось сохранить пачку. Попробуйте ещё раз.',
  'sales.variantPicker.packEntry.error.draftAddFailed':
    'Пачка сохранена, но товар не добавлен в черновик. Повторите добавление.',
};
