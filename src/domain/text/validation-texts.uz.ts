import type { validationMessagesRu } from './validation-texts.ru';

export const validationMessagesUzLatn: Record<keyof typeof validationMessagesRu, string> = {
  'saleDraft.returnCorrection': 'Qaytarishni sotuvni tuzatish qoralamasi sifatida ishlatib boʻlmaydi.',
  'transferDraft.sameLocation': 'Koʻchirish qatorining manba va manzil joylari farq qilishi kerak.',
  'transferDraft.pickedExceedsPlanned': 'Yigʻilgan miqdor rejalashtirilgan miqdordan oshmasligi kerak.',
  'warehouseMap.cellOutOfBounds': 'Ombor xaritasi katagi qavat oʻlchamidan tashqarida.',
  'warehouseMap.duplicateCoordinates': 'Ombor xaritasida katak koordinatalari takrorlangan.',
  'warehouseMap.duplicateVariant': 'Bitta tovar bitta katakda takrorlanmasligi kerak.',
  'warehouseMap.blockedCellHasVariant': 'Yoʻlak yoki boʻsh joyda tovar saqlab boʻlmaydi.',
  'warehouseMap.capacityExceeded':
    'Ombor xaritasida {limit} tadan ortiq tovar pozitsiyasini joylab boʻlmaydi.',
  'purchaseLine.totalOutOfRange': 'Xarid qatori umumiy summasi ruxsat etilgan chegaradan tashqarida.',
  tooManyRows: 'Qatorlar juda koʻp: {limit} tadan ortiq sigʻmaydi. Qolganlarini alohida yozing.',
  generic: 'Maʻlumotlar notoʻgʻri toʻldirilgan. Maydonlarni tekshirib, amalni qayta bajaring.',
};
