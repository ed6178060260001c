import type { reportMessagesRu } from './report-texts.ru';

export const reportMessagesUzLatn: Record<keyof typeof reportMessagesRu, string> = {
  'mobileReports.movements.adjustment.reason.countCorrection': 'Qayta sanash xatosi',
  'mobileReports.movements.adjustment.reason.damage': 'Nuqson',
  'mobileReports.movements.adjustment.reason.missing': 'Kamomad',
  'mobileReports.movements.adjustment.reason.other': 'Boshqa',
  'mobileReports.movements.adjustment.reason.notSpecified': 'Koʻrsatilmagan',
  'mobileReports.movements.adjustment.detail': 'Amaldagi qoldiq: {counted}. Sabab: {reason}.',
  'mobileReports.movements.adjustment.detailWithNote':
    'Amaldagi qoldiq: {counted}. Sabab: {reason}. Izoh: {note}',
  'mobileReports.sellers.unknown': 'Muallifsiz',
};
