export const stockSyncTextsRu = {
  'stockSync.pending': 'Изменение остатка ещё не подтверждено',
  'stockSync.recovering': 'Остаток восстанавливается после ошибки',
  'stockSync.rejected': 'Изменение не применилось — показаны данные сервера',
} as const;
