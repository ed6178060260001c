import type { procurementMessagesRu } from './procurement-texts.ru';

export const procurementMessagesUzLatn: Record<keyof typeof procurementMessagesRu, string> = {
  'mobileProcurement.status.pending': 'Kutilmoqda',
  'mobileProcurement.status.partial': 'Qisman',
  'mobileProcurement.status.received': 'Qabul qilindi',
  'mobileProcurement.status.closedShortage': 'Kamomad bilan',
  'mobileProcurement.status.inTransit': 'Yoʻlda',
  'mobileProcurement.status.partiallyReceived': 'Qisman qabul qilindi',
  'mobileProcurement.status.closed': 'Yopilgan',

  'mobileProcurement.footer.cancel': 'Bekor qilish',
  'mobileProcurement.footer.saving': 'Saqlanmoqda…',
};
