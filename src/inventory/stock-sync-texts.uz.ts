import type { stockSyncTextsRu } from './stock-sync-texts.ru';

export const stockSyncTextsUz: Record<keyof typeof stockSyncTextsRu, string> = {
  'stockSync.pending': 'Qoldiqdagi oʻzgarish hali tasdiqlanmadi',
  'stockSync.recovering': 'Xatodan keyin qoldiq tiklanmoqda',
  'stockSync.rejected': 'Oʻzgarish qoʻllanmadi — server maʻlumotlari koʻrsatildi',
};
