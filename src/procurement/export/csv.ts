export type CsvCell = string | number | null | undefined;

/** A spreadsheet would run such a text as a formula. */
const formulaStart = /^[ \t\r\n]*[=+\-@]/;

export function csvRow(cells: readonly CsvCell[]): string {
  return cells.map(escapeCsvCell).join(';');
}

export function escapeCsvCell(cell: CsvCell): string {
  if (cell === null || cell === undefined) return '';
  if (typeof cell === 'number') return String(cell);
  const text = formulaStart.test(cell) ? `'${cell}` : cell;
  return /[",;\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}
