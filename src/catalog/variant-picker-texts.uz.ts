import type { variantPickerMessagesRu } from './variant-picker-texts.ru';

export const variantPickerMessagesUzLatn: Record<keyof typeof variantPickerMessagesRu, string> = {
  'sales.variantPicker.title.add': 'Tovar qoʻshish',
  'sales.variantPicker.title.return': 'Qaytarishga tovar qoʻshish',
  'sales.variantPicker.search.label': 'Tovarlarni qidirish',
  'sales.variantPicker.search.placeholder': 'Tur, brend, nom, rang yoki oʻlcham',
  'sales.variantPicker.error.title': 'Tovar qoʻshilmadi',
  'sales.variantPicker.error.addFailed': 'Tovarni qoralamaga qoʻshib boʻlmadi. Qayta urinib koʻring.',
  'sales.variantPicker.missingPack.ownerAction': 'Pachkadagi sonni kiritish',
  'sales.variantPicker.missingPack.sellerStatus': '1 dona qoʻshiladi',
  'sales.variantPicker.missingPack.ownerOnSelect': 'Tanlaganda pachkadagi sonni kiriting',
  'sales.variantPicker.missingPack.sellerHelp':
    'Pachka koʻrsatilmagan boʻlsa, savdoga 1 dona tovar qoʻshiladi.',
  'sales.variantPicker.price': 'Narx: {value}/dona',
  'sales.variantPicker.cost': 'Tannarx: {value}/dona',
  'sales.variantPicker.empty': 'Tovarlar topilmadi',
  'sales.variantPicker.empty.inStockOnly': 'Bu yerda faqat qoldigʻi bor tovarlar koʻrinadi.',
  'sales.variantPicker.empty.toProducts': 'Tovarlarga oʻtish',
  'sales.variantPicker.loading': 'Tovarlar yuklanmoqda…',
  'sales.variantPicker.adding': 'Tovar qoʻshilmoqda…',
  'sales.variantPicker.noColor': 'Rangsiz',
  'sales.variantPicker.noSize': 'Oʻlchamsiz',
  'sales.variantPicker.stock.store': 'Doʻkonda {count} dona',
  'sales.variantPicker.stock.warehouse': 'Omborda {count} dona',
  'sales.variantPicker.productAction.available':
    '«{product}» tovarini qoʻshish. Doʻkonda {storeCount} dona; omborda {warehouseCount} dona.',
  'sales.variantPicker.productAction.missingPackOwner':
    '«{product}» tovarini qoʻshish va pachkasini kiritish. Doʻkonda {storeCount} dona; omborda {warehouseCount} dona.',
  'sales.variantPicker.productAction.missingPackSeller':
    '«{product}» tovarini qoʻshish. Pachka koʻrsatilmagan, 1 dona qoʻshiladi. Doʻkonda {storeCount} dona; omborda {warehouseCount} dona.',
  'sales.variantPicker.colorAction.available':
    '«{product}» tovarini qoʻshish, varianti «{variant}». Doʻkonda {storeCount} dona; omborda {warehouseCount} dona.',
  'sales.variantPicker.colorAction.missingPackOwner':
    '«{product}» tovarini qoʻshish va pachkasini kiritish, varianti «{variant}». Doʻkonda {storeCount} dona; omborda {warehouseCount} dona.',
  'sales.variantPicker.colorAction.missingPackSeller':
    '«{product}» tovarini qoʻshish, varianti «{variant}». Pachka koʻrsatilmagan, 1 dona qoʻshiladi. Doʻkonda {storeCount} dona; omborda {warehouseCount} dona.',
  'sales.variantPicker.colorAction.unavailableStock':
    '«{product}» tovari, varianti «{variant}», mavjud emas: qoldiq tugadi. Doʻkonda {storeCount} dona; omborda {warehouseCount} dona.',
  'sales.variantPicker.packEntry.title': 'Pachkadagi sonni kiriting',
  'sales.variantPicker.packEntry.description.sale':
    'Pachkadagi soni shu tovar uchun saqlanadi va savdoga darhol 1 pachka qoʻshiladi.',
  'sales.variantPicker.packEntry.description.return':
    'Pachkadagi soni shu tovar uchun saqlanadi va qaytarishga darhol 1 pachka qoʻshiladi.',
  'sales.variantPicker.packEntry.description.persisted':
    'Pachka saqlandi. Endi tovarni qoralamaga qoʻshish qoldi.',
  'sales.variantPicker.packEntry.label': 'Pachkadagi soni',
  'sales.variantPicker.packEntry.placeholder': 'Masalan, 12',
  'sales.variantPicker.packEntry.action.cancel': 'Bekor qilish',
  'sales.variantPicker.packEntry.action.add': 'Pachka qoʻshish',
  'sales.variantPicker.packEntry.action.addProduct': 'Tovar qoʻshish',
  'sales.variantPicker.packEntry.action.saving': 'Saqlanmoqda…',
  'sales.variantPicker.packEntry.error.invalidQuantity': 'Pachkadagi sonni kiriting.',
  'sales.variantPicker.packEntry.error.packSaveFailed': 'Pachkani saqlab boʻlmadi. Qayta urinib koʻring.',
  'sales.variantPicker.packEntry.error.draftAddFailed':
    'Pachka saqlandi, lekin tovar qoralamaga qoʻshilmadi. Tovarni qayta qoʻshing.',
};
