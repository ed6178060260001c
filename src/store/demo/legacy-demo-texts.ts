/** The first demo data were in English. */
const translations = new Map([
  ['2512 Classic', '2512 Классик'],
  ['Shirts', 'Рубашки'],
  ['Fast-moving wholesale shirt model.', 'Ходовая модель для оптовых продаж.'],
  ['Black', 'Чёрный'],
  ['Demo Customer 1', 'Демо-клиент 1'],
  ['Demo Shop 1', 'Демо-лавка 1'],
  ['Demo sale for reporting checks.', 'Демо-продажа для проверки отчётов.'],
  ['Sale-time payment', 'Оплата при продаже'],
  ['Demo draft for workflow checks.', 'Демо-черновик для проверки рабочего процесса.'],
  ['Owner profile', 'Профиль владельца'],
  ['Staff profile', 'Профиль продавца'],
]);

export function translateLegacyDemoValue(value: string): string {
  return translations.get(value) ?? value;
}

export function translateLegacyDemoText(text: string): string {
  return text.replaceAll('2512 Classic', '2512 Классик').replaceAll('Black', 'Чёрный');
}
