import { addSafeIntegers } from '../domain/format/integers';
import type { TransferDraftLine } from '../domain/records/transfer-drafts';

type TransferLine = Pick<TransferDraftLine, 'quantity' | 'pickedQuantity' | 'status'>;

const isPartlyPicked = ({ pickedQuantity, quantity }: TransferLine) =>
  pickedQuantity > 0 && pickedQuantity < quantity;

/** The pieces that a line moves when its list is carried out. */
export function transferLineExecutableQuantity(line: TransferLine): number {
  switch (line.status) {
    case 'planned':
    case 'missing':
      return 0;
    case 'short':
      return isPartlyPicked(line) ? line.pickedQuantity : 0;
    case 'picked':
      return line.pickedQuantity > 0 ? line.pickedQuantity : line.quantity;
  }
}

export interface TransferDraftSummary {
  executableQuantity: number;
  pickedCount: number;
  shortCount: number;
  missingCount: number;
  /** Lines of which nobody has said yet what was found. */
  unresolvedCount: number;
}

export function summarizeTransferDraftLines(lines: readonly TransferLine[]): TransferDraftSummary {
  const summary = {
    executableQuantity: 0,
    pickedCount: 0,
    shortCount: 0,
    missingCount: 0,
    unresolvedCount: 0,
  };
  for (const line of lines) {
    summary.executableQuantity = addSafeIntegers(
      summary.executableQuantity,
      transferLineExecutableQuantity(line),
      'Transfer quantity',
    );
    summary[countOf(line)] += 1;
  }
  return summary;
}

function countOf(line: TransferLine): Exclude<keyof TransferDraftSummary, 'executableQuantity'> {
  switch (line.status) {
    case 'planned':
      return 'unresolvedCount';
    case 'missing':
      return 'missingCount';
    case 'short':
      return isPartlyPicked(line) ? 'shortCount' : 'unresolvedCount';
    case 'picked':
      return 'pickedCount';
  }
}

export function assertTransferDraftExecutable(lines: readonly TransferLine[]): void {
  if (lines.length === 0) throw new Error('Добавьте хотя бы один товар в список.');
  const { unresolvedCount, executableQuantity } = summarizeTransferDraftLines(lines);
  if (unresolvedCount > 0) {
    throw new Error('Проверьте все позиции: укажите, сколько удалось собрать.');
  }
  if (executableQuantity <= 0) throw new Error('В списке нет собранных товаров для переноса.');
}
