import type { recommendationMessagesRu } from './recommendation-texts.ru';

export const recommendationMessagesUzLatn: Record<keyof typeof recommendationMessagesRu, string> = {
  'customerRecommendations.title': 'Nimani taklif qilish',
  'customerRecommendations.detail': 'Oldingi xaridlarga oʻxshash, mavsumga va oʻlchamga mos',
  'customerRecommendations.loading': 'Tanlanmoqda…',
  'customerRecommendations.usually': 'Odatda oladi: {items}',
  'customerRecommendations.status.noPurchases': 'Hali xarid yoʻq, taklif qilishga asos yoʻq.',
  'customerRecommendations.status.noProfile':
    'Sotib olingan tovarlar hali belgilanmagan, shuning uchun oʻxshashini tanlab boʻlmaydi.',
  'customerRecommendations.status.nothingFits':
    'Hozir taklif qiladigan narsa yoʻq: mavsumga va oʻlchamga mos oʻxshash tovar topilmadi.',
  'customerRecommendations.untagged': 'Tegsiz {count} taklif qilinmaydi.',
  'customerRecommendations.untaggedAction': 'Belgilash',
  'customerRecommendations.stock': '{count} dona',
  'customerRecommendations.reason.size': 'oʻlcham {sizeRun}',
  'customerRecommendations.reason.staleDays': '{days} sotilmagan',
  'customerRecommendations.reason.neverSold': 'hali sotilmagan',
  'customerRecommendations.sale.addAria': 'Savdoga qoʻshish: {product}',
  'customerRecommendations.sale.chooseColorAria': 'Rangni tanlash: {product}',
  'customerRecommendations.sale.chooseSizeAria': 'Oʻlchamni tanlash: {product}',
  'customerRecommendations.carousel.basketTitle': 'Savdodagi tovarlarga oʻxshash',
  'customerRecommendations.showMore': 'Yana {count} tasini koʻrsatish',
  'customerRecommendations.showLess': 'Yigʻish',
};
