export const procurementMessagesRu = {
  'mobileProcurement.status.pending': 'Ожидается',
  'mobileProcurement.status.partial': 'Частично',
  'mobileProcurement.status.received': 'Получено',
  'mobileProcurement.status.closedShortage': 'С недостачей',
  'mobileProcurement.status.inTransit': 'В пути',
  'mobileProcurement.status.partiallyReceived': 'Частично получено',
  'mobileProcurement.status.closed': 'Закрыто',

  'mobileProcurement.footer.cancel': 'Отмена',
  'mobileProcurement.footer.saving': 'Сохраняем…',
} as const;
