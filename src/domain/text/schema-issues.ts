import { z } from 'zod';
import { fillKnownPlaceholders, type TranslationParameters } from './translate';

export type SchemaIssuePresentation = 'operator' | 'diagnostic';

/** A mistake that the user can correct; it has a text of its own in both languages. */
const operator = (fallbackDiagnostic: string) => ({ fallbackDiagnostic, presentation: 'operator' }) as const;

/** Inconsistent data; the user only ever sees the generic text. */
const diagnostic = (fallbackDiagnostic: string) =>
  ({ fallbackDiagnostic, presentation: 'diagnostic' }) as const;

export const schemaIssueCatalog = {
  'saleDraft.returnCorrection': operator('Возврат нельзя использовать как черновик исправления продажи.'),
  'transferDraft.sameLocation': operator('Источник и назначение строки переноса должны отличаться.'),
  'transferDraft.pickedExceedsPlanned': operator('Собранное количество не может быть больше планового.'),
  'transferDraft.incompleteCompleter': diagnostic(
    'Автор выполненного переноса должен быть указан полностью.',
  ),
  'sale.missingFinalizerName': diagnostic('Автор продажи должен содержать имя.'),
  'sale.localFinalizerMissingRole': diagnostic('Локальный автор продажи должен содержать роль.'),
  'sale.membershipMissingUser': diagnostic('Участник бизнеса должен ссылаться на пользователя.'),
  'sale.selfCorrection': diagnostic('Исправленная продажа не может ссылаться сама на себя.'),
  'sale.invalidCorrectionLink': diagnostic(
    'Связь исправления допустима только для обычной продажи или записи долга.',
  ),
  'sale.finalizedHasVoidFields': diagnostic('Оформленная продажа не может содержать поля аннулирования.'),
  'sale.voidedMissingReversal': diagnostic('Аннулированная продажа должна ссылаться на запись отмены.'),
  'sale.voidedIsReversal': diagnostic('Исходная аннулированная продажа не может сама быть записью отмены.'),
  'sale.voidedMissingReason': diagnostic('Для аннулированной продажи нужна причина аннулирования.'),
  'sale.reversalIsCorrection': diagnostic('Запись отмены не может быть исправленной продажей.'),
  'sale.reversalMissingSource': diagnostic('Запись отмены должна ссылаться на исходную продажу.'),
  'sale.reversalMarkedVoided': diagnostic(
    'Запись отмены не может быть отмечена как исходная аннулированная продажа.',
  ),
  'sale.reversalMissingReason': diagnostic('Для записи отмены нужна причина аннулирования.'),
  'sale.reversalCreatesDebt': diagnostic('Запись отмены не может создавать долг.'),
  'payment.incompleteRecorder': diagnostic('Автор оплаты должен быть указан полностью.'),
  'payment.missingSubject': diagnostic('Оплата должна быть привязана к продаже, клиенту или к обоим сразу.'),
  'payment.saleTimeMissingSale': diagnostic(
    'Оплата при продаже должна оставаться связанной с этой продажей.',
  ),
  'payment.returnCashMissingSale': diagnostic(
    'Возврат наличными должен оставаться связанным с чеком возврата.',
  ),
  'payment.returnDebtOffsetMissingCustomer': diagnostic(
    'Зачет возврата в долг должен быть привязан к клиенту.',
  ),
  'payment.settlementMissingCustomer': diagnostic('Погашение долга должно быть привязано к клиенту.'),
  'payment.creditPayoutCustomerOnly': diagnostic(
    'Выдача аванса должна быть привязана к клиенту и не к продаже.',
  ),
  'warehouseMap.cellOutOfBounds': operator('Ячейка карты склада выходит за размер уровня.'),
  'warehouseMap.duplicateCoordinates': operator('В карте склада есть повторяющиеся координаты ячеек.'),
  'warehouseMap.duplicateVariant': operator('Один товар не должен повторяться в одной ячейке карты.'),
  'warehouseMap.blockedCellHasVariant': operator('В проходе или пустом месте нельзя хранить товар.'),
  'warehouseMap.capacityExceeded': operator(
    'Warehouse map cannot contain more than {limit} product placements.',
  ),
  'stockMovement.adjustmentMissingReason': diagnostic('Для корректировки остатка нужна причина.'),
  'stockMovement.adjustmentMissingCount': diagnostic(
    'Для корректировки нужно сохранить фактический остаток.',
  ),
  'stockMovement.saleMissingReference': diagnostic(
    'Движение по продаже должно ссылаться на связанную продажу.',
  ),
  'stockMovement.transferMissingGroup': diagnostic(
    'Для переноса между локациями нужен общий идентификатор группы переноса.',
  ),
  'stockMovement.mergeMissingLot': diagnostic('Движение слияния должно сохранять партию товара.'),
  'stockMovement.nonSaleHasReference': diagnostic(
    'Ссылку на продажу могут хранить только движения по продаже.',
  ),
  'stockMovement.nonTransferHasGroup': diagnostic(
    'Идентификатор группы переноса можно хранить только у движений переноса.',
  ),
  'stockMovement.nonAdjustmentHasReason': diagnostic('Причину можно хранить только у корректировки остатка.'),
  'stockMovement.nonAdjustmentHasCount': diagnostic(
    'Фактический остаток можно хранить только у корректировки.',
  ),
  'purchase.archiveMissingMetadata': diagnostic('Архив закупа требует дату и причину.'),
  'purchase.sharedArchiveMissingAuthor': diagnostic('Архив общего закупа требует автора.'),
  'purchase.archiveAfterUpdate': diagnostic('Дата архива закупа не может быть позже даты его обновления.'),
  'purchaseLine.totalOutOfRange': operator('Итоговая сумма позиции закупа выходит за допустимый диапазон.'),
  'purchaseLine.variantMissingProduct': diagnostic('Связанная позиция товара требует связанный товар.'),
  'purchaseReceipt.quantityMismatch': diagnostic(
    'Полученное количество должно совпадать с пачками и разбитыми штуками.',
  ),
  'purchaseReceipt.partialProductLink': diagnostic('Товар и позиция товара должны быть заполнены вместе.'),
  'purchaseReceipt.partialStockLink': diagnostic('Партия и движение склада должны быть заполнены вместе.'),
  'purchaseReceipt.stockMissingReferences': diagnostic(
    'Складская приемка требует локацию и связанный товар.',
  ),
  'supplierPayment.paymentHasOriginal': diagnostic('Обычная оплата не должна ссылаться на другую оплату.'),
  'supplierPayment.reversalMissingOriginal': diagnostic('Сторно должно ссылаться на исходную оплату.'),
  'supplierPayment.selfReversal': diagnostic('Оплата не может сторнировать саму себя.'),
  'procurementCorrection.noChange': diagnostic('Корректировка должна менять количество или сумму.'),
  'procurementCorrection.quantityMissingStock': diagnostic(
    'Количественная корректировка требует локацию и позицию товара.',
  ),
  'procurementCorrection.amountHasStock': diagnostic(
    'Складские поля допустимы только для количественной корректировки.',
  ),
  'procurementCorrection.negativeHasNewLot': diagnostic(
    'Для отрицательной корректировки не нужно создавать новую партию.',
  ),
} as const;

export type SchemaIssueCode = keyof typeof schemaIssueCatalog;

export type OperatorIssueCode = {
  [Code in SchemaIssueCode]: (typeof schemaIssueCatalog)[Code]['presentation'] extends 'operator'
    ? Code
    : never;
}[SchemaIssueCode];

/** The parameter of a validation issue that carries its code. */
export const schemaIssueCodeKey = 'quilletSchemaIssueCode';

export interface SchemaIssue {
  code: SchemaIssueCode;
  message: string;
  parameters: TranslationParameters;
  path: readonly PropertyKey[];
  presentation: SchemaIssuePresentation;
}

export function isSchemaIssueCode(value: unknown): value is SchemaIssueCode {
  return typeof value === 'string' && Object.hasOwn(schemaIssueCatalog, value);
}

export function isOperatorSchemaIssue(code: SchemaIssueCode): code is OperatorIssueCode {
  return schemaIssueCatalog[code].presentation === 'operator';
}

export function formatSchemaIssueMessage(
  code: SchemaIssueCode,
  parameters: TranslationParameters = {},
): string {
  return fillKnownPlaceholders(schemaIssueCatalog[code].fallbackDiagnostic, parameters);
}

/** Reports a broken rule from inside a `superRefine`; the path starts at the refined value. */
export function addSchemaIssue(
  context: Pick<z.core.$RefinementCtx, 'addIssue'>,
  code: SchemaIssueCode,
  path: readonly PropertyKey[],
  parameters: TranslationParameters = {},
): void {
  context.addIssue({
    code: 'custom',
    path: [...path],
    message: formatSchemaIssueMessage(code, parameters),
    params: { ...parameters, [schemaIssueCodeKey]: code },
  });
}

export function isSchemaValidationError(error: unknown): error is z.core.$ZodError {
  return error instanceof z.core.$ZodError;
}

export function extractSchemaIssues(error: unknown): SchemaIssue[] {
  return isSchemaValidationError(error) ? error.issues.flatMap(readSchemaIssue) : [];
}

function readSchemaIssue(issue: z.core.$ZodIssue): SchemaIssue[] {
  if (issue.code !== 'custom' || !issue.params) return [];
  const { [schemaIssueCodeKey]: code, ...parameters } = issue.params;
  if (!isSchemaIssueCode(code)) return [];
  return [
    {
      code,
      message: issue.message,
      parameters: textsAndNumbersOf(parameters),
      path: issue.path,
      presentation: schemaIssueCatalog[code].presentation,
    },
  ];
}

function textsAndNumbersOf(values: Record<string, unknown>): TranslationParameters {
  const isShown = (entry: [string, unknown]): entry is [string, string | number] =>
    typeof entry[1] === 'string' || typeof entry[1] === 'number';
  return Object.fromEntries(Object.entries(values).filter(isShown));
}
