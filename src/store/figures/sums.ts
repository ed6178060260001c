import { byId } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import { addSafeIntegers } from '../../domain/format/integers';
import { findRow, replaceRows } from '../row-copies';
import type { Identified } from '../row-journal';

/** Pieces of all rows that are alike in what the id is made of. */
export interface Sum extends Identified {
  quantityDelta: number;
  /** A sum of no rows and no pieces is not there; one of 0 pieces may be. */
  rowCount: number;
}

/** Adds up rows that each count as a sum of one row. */
export function addUp<Group extends Sum>(sums: Map<string, Group>, rows: Iterable<Group>): void {
  for (const row of rows) {
    const sum = sums.get(row.id);
    if (sum === undefined) sums.set(row.id, row);
    else addTo(sum, row, 1);
  }
}

export function inOrderOfIds<Row extends Identified>(rows: Iterable<Row>): Row[] {
  return [...rows].sort((left, right) => compareTexts(left.id, right.id));
}

/** The figures of these ids are replaced; one that is not among the new ones goes. */
export function replaceFigures<Figure extends Identified>(
  figures: readonly Figure[],
  ids: Iterable<string>,
  fresh: readonly Figure[],
): readonly Figure[] {
  const inOrder = [...ids].sort(compareTexts);
  return inOrder.length === 0 ? figures : replaceRows(figures, inOrder, byId(fresh));
}

/** The sums once some rows have come and others gone; those handed in stay as they are. */
export function correctSums<Group extends Sum>(
  sums: readonly Group[],
  { gone, come }: { gone: readonly Group[]; come: readonly Group[] },
): readonly Group[] {
  const corrected = new Map<string, Group>();
  const correct = (row: Group, sign: 1 | -1) => {
    const known = corrected.get(row.id) ?? {
      ...(findRow(row.id, sums) ?? { ...row, quantityDelta: 0, rowCount: 0 }),
    };
    corrected.set(row.id, known);
    addTo(known, row, sign);
  };
  for (const row of gone) correct(row, -1);
  for (const row of come) correct(row, 1);
  const left = [...corrected.values()].filter(
    ({ rowCount, quantityDelta }) => rowCount !== 0 || quantityDelta !== 0,
  );
  return replaceFigures(sums, corrected.keys(), left);
}

export function addTo(sum: Sum, row: Sum, sign: 1 | -1): void {
  sum.quantityDelta = addSafeIntegers(sum.quantityDelta, sign * row.quantityDelta, 'Количество штук');
  sum.rowCount += sign * row.rowCount;
}
