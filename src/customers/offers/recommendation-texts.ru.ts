export const recommendationMessagesRu = {
  'customerRecommendations.title': 'Что предложить',
  'customerRecommendations.detail': 'Похожее на прошлые покупки, по сезону и в нужных размерах',
  'customerRecommendations.loading': 'Подбираю…',
  'customerRecommendations.usually': 'Обычно берёт: {items}',
  'customerRecommendations.status.noPurchases': 'Покупок пока нет, предложить не из чего.',
  'customerRecommendations.status.noProfile':
    'Купленные товары ещё без тегов, поэтому похожие подобрать не получится.',
  'customerRecommendations.status.nothingFits':
    'Сейчас нечего предложить: нет похожих товаров по сезону и в нужных размерах.',
  'customerRecommendations.untagged': 'Не предлагаю {count} без тегов.',
  'customerRecommendations.untaggedAction': 'Разметить',
  'customerRecommendations.stock': '{count} шт',
  'customerRecommendations.reason.size': 'размер {sizeRun}',
  'customerRecommendations.reason.staleDays': '{days} без продаж',
  'customerRecommendations.reason.neverSold': 'ещё не продавался',
  'customerRecommendations.sale.addAria': 'Добавить {product} в продажу',
  'customerRecommendations.sale.chooseColorAria': 'Выбрать цвет: {product}',
  'customerRecommendations.sale.chooseSizeAria': 'Выбрать размер: {product}',
  'customerRecommendations.carousel.basketTitle': 'Похожее на то, что в продаже',
  'customerRecommendations.showMore': 'Показать ещё {count}',
  'customerRecommendations.showLess': 'Свернуть',
} as const;
