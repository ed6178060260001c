export const reportMessagesRu = {
  'mobileReports.movements.adjustment.reason.countCorrection': 'Ошибка пересчёта',
  'mobileReports.movements.adjustment.reason.damage': 'Брак',
  'mobileReports.movements.adjustment.reason.missing': 'Недостача',
  'mobileReports.movements.adjustment.reason.other': 'Другое',
  'mobileReports.movements.adjustment.reason.notSpecified': 'Не указана',
  'mobileReports.movements.adjustment.detail': 'Фактический остаток: {counted}. Причина: {reason}.',
  'mobileReports.movements.adjustment.detailWithNote':
    'Фактический остаток: {counted}. Причина: {reason}. Примечание: {note}',
  'mobileReports.sellers.unknown': 'Без автора',
};
