import { expect, test } from 'vitest';
import { z } from 'zod';
import { recordSchemas } from '../../domain/records/record-schemas';
import { latestSchemaVersion } from './schema-versions';

function countFields(schema: unknown): number {
  if (typeof schema !== 'object' || schema === null) return 0;
  return Object.entries(schema).reduce(
    (count, [name, part]) =>
      count + (name === 'properties' ? Object.keys(part).length : 0) + countFields(part),
    0,
  );
}

/**
 * Rows on the phones are not read by their schema again: a field that came later is `undefined` there, whatever its
 * default. Whoever adds one gives it to them by a new version, and then puts the new numbers here.
 */
test('a new field comes with a version that gives it to the rows on the phones', () => {
  const schemas = Object.values(recordSchemas).map((schema) =>
    z.toJSONSchema(schema, { unrepresentable: 'any' }),
  );
  expect({ version: latestSchemaVersion, fields: countFields(schemas) }).toEqual({
    version: 36,
    fields: 491,
  });
});
