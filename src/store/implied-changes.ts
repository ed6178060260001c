import type { ChangeRecord } from '../domain/commands/change-records';
import {
  type CommandType,
  commandKinds,
  type TypedCommandPayload,
} from '../domain/commands/command-payloads';
import type { RecordKey } from '../domain/commands/record-keys';
import type { LocalPendingChange } from '../domain/commands/sync-records';

type TimedCommand<Type extends CommandType> = TypedCommandPayload<Type> & { createdAt: number };

/**
 * The rows that a command changes, for the time until the server's own rows arrive. All carry the
 * command's time, whatever the records say: a record's time may lie ahead of this device's clock, and a
 * later command must still win over it.
 */
export function buildPendingChangesForCommand(
  mutationId: string,
  command: TimedCommand<CommandType>,
): LocalPendingChange[] {
  return projectCommandChanges(command).map(({ table, recordId, operation, payload }, changeIndex) => ({
    id: `${mutationId}:${changeIndex}`,
    mutationId,
    table,
    recordId,
    operation,
    payload,
    changeIndex,
    createdAt: command.createdAt,
  }));
}

export function projectCommandChanges<Type extends CommandType>(command: TimedCommand<Type>): ChangeRecord[] {
  return kindOf(command.type)?.rows(command.payload, command.createdAt) ?? [];
}

// The push keeps a command back while an earlier one is unsettled that creates what it needs.

/** A record that the server already has comes with the time of the version that was changed. */
export function collectCreatedRecordKeys<Type extends CommandType>(
  command: TypedCommandPayload<Type> & { baseUpdatedAt?: number | null },
): RecordKey[] {
  const isNewRecord = (command.baseUpdatedAt ?? null) === null;
  return keysIfReadable(() => kindOf(command.type)?.creates(command.payload, isNewRecord));
}

/** What a command reads or changes besides the rows that it creates. */
export function collectTouchedRecordKeys<Type extends CommandType>(
  command: TypedCommandPayload<Type>,
): RecordKey[] {
  return keysIfReadable(() => kindOf(command.type)?.needs(command.payload));
}

/** Another version may have left a payload here without what this one looks for: it must not hold up all the others. */
function keysIfReadable(collect: () => RecordKey[] | undefined): RecordKey[] {
  try {
    return collect() ?? [];
  } catch {
    return [];
  }
}

/** A newer version may have left a command here that this one does not know. */
function kindOf<Type extends CommandType>(type: Type): (typeof commandKinds)[Type] | undefined {
  return commandKinds[type];
}
