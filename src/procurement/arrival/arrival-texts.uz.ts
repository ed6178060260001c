import type { arrivalMessagesRu } from './arrival-texts.ru';

export const arrivalMessagesUzLatn: Record<keyof typeof arrivalMessagesRu, string> = {
  'mobilePurchaseDetail.arrival.title': 'Kutilayotgan sana',
  'mobilePurchaseDetail.arrival.description':
    'Taxminiy sana oʻzgarishi mumkin. Muddat hali nomaʻlum boʻlsa, maydonni boʻsh qoldiring.',
  'mobilePurchaseDetail.arrival.remove': 'Sanani olib tashlash',
  'mobilePurchaseDetail.error.saveArrival': 'Sanani saqlab boʻlmadi.',
};
