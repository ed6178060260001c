/**
 * Makes one text of all that are equal. The database hands out each of them anew, and ids that name each other's rows
 * would fill most of what ten years of them take in memory.
 */
export function textSharer(): <Row extends object>(row: Row) => Row {
  const texts = new Map<string, string>();
  return (row) => {
    for (const name in row) {
      const value: unknown = row[name];
      if (typeof value !== 'string') continue;
      const known = texts.get(value);
      if (known === undefined) texts.set(value, value);
      else Reflect.set(row, name, known);
    }
    return row;
  };
}
