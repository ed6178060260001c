import { expect, test } from 'vitest';
import { commandTypes, typedCommandPayloadSchema } from '../../domain/commands/command-payloads';
import { takenBackRecordId } from '../../domain/commands/joined-entries';
import { samplePayloads } from '../command-fixtures';

/** Where the server refuses what was taken back, the taking back would else count by itself. */
test('of every command that takes something back the queue knows what', () => {
  const takingBack = commandTypes
    .filter((type) => /\.(void|reverse)/.test(type))
    .map((type) => typedCommandPayloadSchema.parse({ type, payload: samplePayloads[type] }));
  expect(takingBack).not.toEqual([]);
  expect(takingBack.filter((command) => takenBackRecordId(command) === null)).toEqual([]);
});
