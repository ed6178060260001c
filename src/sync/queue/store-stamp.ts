import { type CommandType, commandKinds, commandTypes } from '../../domain/commands/command-payloads';
import { isPlainObject } from '../../domain/unchecked-fields';

/** These commands need a current store, even those that name none. */
export const storeScopedCommandTypes: ReadonlySet<CommandType> = new Set(
  commandTypes.filter((type) => commandKinds[type].stores),
);

/** Records that already name a store keep it; records that are not there stay absent. */
export function stampStoreIdInCommandPayload<Command extends { type: CommandType; payload: unknown }>(
  command: Command,
  storeId: string,
): Command {
  const fields: readonly string[] = commandKinds[command.type].stores ?? [];
  const payload = fields.reduce<unknown>(
    (stamped, field) => fillField(stamped, field.split('.'), storeId),
    command.payload,
  );
  return { ...command, payload };
}

function fillField(value: unknown, [member = '', ...rest]: readonly string[], storeId: string): unknown {
  if (Array.isArray(value)) return value.map((item) => fillField(item, [member, ...rest], storeId));
  if (!isPlainObject(value)) return value;
  if (rest.length === 0) return { ...value, [member]: value[member] ?? storeId };
  return member in value ? { ...value, [member]: fillField(value[member], rest, storeId) } : value;
}
