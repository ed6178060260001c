import type { SyncMutation } from '../../domain/commands/sync-records';

// The server explains its refusals in Russian sentences only. These are the ones whose remedy we know.
const historicalCostPattern = /парти[яи] без себестоимости/iu;
const historicalCostItemsPattern = /партии без себестоимости по позициям (.+?)\.\s*(?:Сначала|$)/iu;
const missingCostItemsPattern = /укажите текущую себестоимость по позициям (.+?)\.\s*$/iu;
const missingStockItemsPattern = /не хватает остатка(?: по позициям)?: (.+?)\.\s*$/iu;
const purchaseModeRefusalPhrases = [
  'Нельзя менять поставщика, режим или дату закупки',
  'Нельзя менять режим у закупки',
];

/** Old receipts of the goods have no cost. */
export function hasHistoricalCostIssue({ lastErrorMessage }: SyncMutation): boolean {
  return historicalCostPattern.test(lastErrorMessage ?? '');
}

/** The goods have no cost today. */
export function hasMissingCostIssue({ lastErrorMessage }: SyncMutation): boolean {
  return missingCostItemsPattern.test(lastErrorMessage ?? '');
}

/** The goods that the server names in a refusal for cost. */
export function costIssueItems(message: string): string | null {
  return listedItems(historicalCostItemsPattern, message) ?? missingCostItems(message);
}

export function missingCostItems(message: string): string | null {
  return listedItems(missingCostItemsPattern, message);
}

/** The goods of which the store has less than was sold. */
export function missingStockItems(message: string): string | null {
  return listedItems(missingStockItemsPattern, message);
}

function listedItems(pattern: RegExp, message: string): string | null {
  return pattern.exec(message)?.[1]?.trim() || null;
}

export function isPurchaseModeRefusal({ command, lastErrorMessage }: SyncMutation): boolean {
  return (
    command.type === 'purchase.save' &&
    purchaseModeRefusalPhrases.some((phrase) => lastErrorMessage?.includes(phrase))
  );
}
