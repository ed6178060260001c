export const arrivalMessagesRu = {
  'mobilePurchaseDetail.arrival.title': 'Ожидаемая дата',
  'mobilePurchaseDetail.arrival.description':
    'Примерная дата может меняться. Оставьте поле пустым, если срок ещё неизвестен.',
  'mobilePurchaseDetail.arrival.remove': 'Убрать дату',
  'mobilePurchaseDetail.error.saveArrival': 'Не удалось сохранить дату.',
} as const;
