import { expect, test } from 'vitest';
import { emptyCurrencyTotals, type ProcurementReportSummary } from '../ledger/report-summary';
import { csvRow, escapeCsvCell } from './csv';
import { buildProcurementReportCsv, type ProcurementReportExport } from './report-csv';

test.each([
  [null, ''],
  [undefined, ''],
  [-7, '-7'],
  ['=SUM(A1)', "'=SUM(A1)"],
  ['  -5', "'  -5"],
  ['\t@x', "'\t@x"],
  ['Рынок «Юг»', 'Рынок «Юг»'],
  ['Чай "Люкс"', '"Чай ""Люкс"""'],
  ['a;b', '"a;b"'],
  ['12,5 CNY', '"12,5 CNY"'],
  ['-12,5 CNY', `"'-12,5 CNY"`],
  ['две\nстроки', '"две\nстроки"'],
])('the cell %j is written as %s', (cell, written) => {
  expect(escapeCsvCell(cell)).toBe(written);
});

test('cells are parted by semicolons, and an empty last one still counts', () => {
  expect(csvRow(['a;b', 5, null])).toBe('"a;b";5;');
  expect(csvRow([])).toBe('');
});

const reportSummary: ProcurementReportSummary = {
  supplierCount: 1,
  purchaseCount: 3,
  operationalPurchaseCount: 2,
  historicalPurchaseCount: 1,
  openPurchaseCount: 1,
  lineCount: 4,
  inTransitLineCount: 1,
  orderedQuantityPieces: 100,
  receivedQuantityPieces: 60,
  shortageQuantityPieces: 2,
  correctionQuantityPieces: -3,
  paymentTotalsByCurrency: { CNY: -10_000, KGS: 0 },
  positiveBalanceTotalsByCurrency: { CNY: 15_000_000, KGS: 0 },
  negativeBalanceTotalsByCurrency: emptyCurrencyTotals(),
  shortageTotalsByCurrency: { CNY: 125_000, KGS: 0 },
  correctionTotalsByCurrency: emptyCurrencyTotals(),
};

const report: ProcurementReportExport = {
  reportSummary,
  purchases: [
    {
      orderedDayKey: '2026-03-05',
      supplierName: '=Ли',
      mode: 'operational',
      status: 'partially-received',
      lineCount: 2,
      receivedLineCount: 1,
      note: null,
    },
  ],
  transitLines: [
    {
      orderedDayKey: '2026-03-05',
      supplierName: '=Ли',
      modelName: '2512 Классик',
      category: null,
      status: 'partial',
      orderedQuantityPieces: 30,
      receivedQuantityPieces: 10,
      shortageQuantityPieces: 0,
      remainingQuantityPieces: 20,
    },
  ],
  suppliers: [
    {
      supplierName: '=Ли',
      region: 'china',
      currency: 'CNY',
      balanceLocal: -125_000,
      openPurchaseCount: 1,
    },
  ],
  startDayKey: '2026-03-01',
  endDayKey: '2026-03-07',
  supplierLabel: 'Все поставщики',
  isPeriodReport: true,
  locale: 'ru',
};

test('the whole file of a period', () => {
  expect(buildProcurementReportCsv(report)).toBe(
    `\uFEFFОтчет закупок Mabrel
Период;01.03.2026 - 07.03.2026
Поставщик;Все поставщики

Сводка
Закупок всего;3
Рабочие закупки;2
Исторические закупки;1
Открытые закупки;1
Строк всего;4
Строк в пути;1
"Заказано, шт";100
"Получено, шт";60
"Недостача, шт";2
"Корректировки, шт";-3

"Мы должны и поставщики должны — на сегодня. Недостачи, корректировки и оплаты — за выбранный период."
Баланс CNY
Валюта;CNY
Мы должны;1 500 CNY
Поставщики должны;0 CNY
Недостачи;"'-12,5 CNY"
Корректировки суммы;0 CNY
Оплаты;'-1 CNY

Баланс KGS
Валюта;KGS
Мы должны;0 KGS
Поставщики должны;0 KGS
Недостачи;0 KGS
Корректировки суммы;0 KGS
Оплаты;0 KGS

Закупки
Дата заказа;Поставщик;Режим;Статус;Строк;Закрыто строк;Заметка
05.03.2026;'=Ли;Рабочая;Частично получено;2;1;

Товары в пути
Дата заказа;Поставщик;Модель;Категория;Статус;Заказано;Получено;Недостача;Осталось
05.03.2026;'=Ли;2512 Классик;;Частично;30;10;0;20

Поставщики
Поставщик;Регион;Валюта;Баланс;Открытых закупок
'=Ли;Китай;CNY;"'-12,5 CNY";1`,
  );
});

test('over all time there is no first day and no note, and without records the tables keep their heads', () => {
  const rows = buildProcurementReportCsv({
    ...report,
    startDayKey: '',
    isPeriodReport: false,
    purchases: [],
    transitLines: [],
    suppliers: [],
    locale: 'uz-Latn',
  }).split('\n');
  expect(rows.slice(0, 2)).toEqual(['\uFEFFMabrel xaridlar hisoboti', "Davr;' - 07/03/2026"]);
  expect(rows.slice(15, 17)).toEqual(['', 'Balans CNY']);
  expect(rows.slice(-8)).toEqual([
    'Xaridlar',
    expect.stringMatching(/^Buyurtma sanasi;/),
    '',
    'Yoʻldagi tovarlar',
    expect.stringMatching(/^Buyurtma sanasi;/),
    '',
    'Yetkazib beruvchilar',
    expect.stringMatching(/^Yetkazib beruvchi;/),
  ]);
});
