import { addSafeIntegers } from '../../domain/format/integers';
import { int32Max } from '../../domain/records/fields';

export interface TransferredGoods {
  variantId: string;
  quantity: number;
}

export interface RoutedGoods extends TransferredGoods {
  fromLocationId: string;
  toLocationId: string;
}

export function mergeTransferLinesByVariant<Line extends TransferredGoods>(lines: readonly Line[]): Line[] {
  return mergeLines(lines, ({ variantId }) => {
    if (!variantId) throw new Error('Выберите товар для каждой строки переноса.');
    return variantId;
  });
}

export function mergeTransferLinesByRoute<Line extends RoutedGoods>(lines: readonly Line[]): Line[] {
  return mergeLines(lines, ({ variantId, fromLocationId, toLocationId }) => {
    if (!variantId || !fromLocationId || !toLocationId) {
      throw new Error('Выберите товар, источник и назначение для каждой строки переноса.');
    }
    if (fromLocationId === toLocationId) {
      throw new Error('Локации источника и назначения должны отличаться.');
    }
    return `${variantId}:${fromLocationId}:${toLocationId}`;
  });
}

/** Lines of one key become the latest of them with the pieces of all, in the place of the first. */
function mergeLines<Line extends TransferredGoods>(
  lines: readonly Line[],
  keyOf: (line: Line) => string,
): Line[] {
  if (lines.length === 0) throw new Error('Добавьте хотя бы один товар для переноса.');
  const merged = new Map<string, Line>();
  for (const line of lines) {
    const key = keyOf(line);
    if (!Number.isSafeInteger(line.quantity) || line.quantity <= 0 || line.quantity > int32Max) {
      throw new Error('Количество для переноса должно быть целым числом больше нуля.');
    }
    const quantity = addSafeIntegers(merged.get(key)?.quantity ?? 0, line.quantity, 'Transfer quantity');
    if (quantity > int32Max) throw new Error('Общее количество переноса слишком велико.');
    merged.set(key, { ...line, quantity });
  }
  return [...merged.values()];
}
