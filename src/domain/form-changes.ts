// A form shows a record as it was when the form opened. Whatever the form left like that keeps the value that is stored
// by now, which another phone may have changed; only what was really typed is written.

/** What a form over a record hands to its mutator: what was typed, and beside it what the form had opened with. */
export type FormInput<Values> = Values & { opened?: Values };

/** The same record three times: as the form has it now, as the form opened it, and as it is stored, if it is. */
export interface FormStates<Values> {
  typed: Values;
  opened: Values | undefined;
  stored: Values | undefined;
}

/** Where there is always a record that was opened, and one that is stored. */
export type KnownStates<Values> = Readonly<Record<keyof FormStates<Values>, Values>>;

export function mergeTypedValues<Values extends object>({
  typed,
  opened,
  stored,
}: FormStates<Values>): Values {
  if (opened === undefined || stored === undefined) return typed;
  const merged = { ...typed };
  for (const key of Object.keys(typed) as (keyof Values)[]) {
    if (isSameValue(typed[key], opened[key])) merged[key] = stored[key];
  }
  return merged;
}

/**
 * The same for a list. Rows that the form never showed stay in it; those that the form took out are gone. A row that was
 * meanwhile removed elsewhere only lives on when something was typed into it.
 */
export function mergeTypedRows<Row extends object | string>(
  { typed, opened, stored }: FormStates<readonly Row[]>,
  keyOf: (row: Row) => string,
): Row[] {
  if (opened === undefined || stored === undefined) return [...typed];
  const openedRows = new Map(opened.map((row) => [keyOf(row), row]));
  const storedRows = new Map(stored.map((row) => [keyOf(row), row]));
  const typedKeys = new Set(typed.map(keyOf));

  const shown = typed.flatMap((row) => {
    const openedRow = openedRows.get(keyOf(row));
    const storedRow = storedRows.get(keyOf(row));
    if (openedRow === undefined) return [row];
    if (storedRow === undefined) return isSameValue(row, openedRow) ? [] : [row];
    return [mergeRow({ typed: row, opened: openedRow, stored: storedRow })];
  });
  const neverShown = stored.filter((row) => !openedRows.has(keyOf(row)) && !typedKeys.has(keyOf(row)));
  return [...shown, ...neverShown];
}

function mergeRow<Row extends object | string>(row: FormStates<Row>): Row {
  return typeof row.typed === 'string' ? row.typed : mergeTypedValues(row as FormStates<Row & object>);
}

/** Both sides come from the same reader, so their members stand in the same order. */
function isSameValue(left: unknown, right: unknown): boolean {
  return JSON.stringify(left) === JSON.stringify(right);
}
