import { z } from 'zod';
import { catalogCommands } from './catalog-commands';
import type { CommandKind } from './command-kind';
import { ledgerCommands } from './ledger-commands';
import { otherCommands } from './other-commands';
import { procurementCommands } from './procurement-commands';
import { saleCommands } from './sale-commands';
import { stockCommands } from './stock-commands';

/** Every kind of change that a device can send to the server. */
const commands = {
  ...catalogCommands,
  ...procurementCommands,
  ...otherCommands,
  ...stockCommands,
  ...saleCommands,
  ...ledgerCommands,
};

export type CommandType = keyof typeof commands;
export const commandTypes = Object.keys(commands) as [CommandType, ...CommandType[]];
export const commandTypeSchema = z.enum(commandTypes);

type Payloads = { [Type in CommandType]: z.output<(typeof commands)[Type]['payload']> };

/** The payload of a command as it is stored, hashed and sent. */
export type CommandPayload<Type extends CommandType> = Payloads[Type];

/** The payload as a mutator hands it over: members with a default may be missing. */
export type CommandPayloadInput<Type extends CommandType> = z.input<(typeof commands)[Type]['payload']>;

/** One member for each command type: comparing `type` narrows `payload`. */
export type TypedCommandPayload<Types extends CommandType = CommandType> = {
  [Type in Types]: { type: Type; payload: CommandPayload<Type> };
}[Types];

export const commandKinds: { readonly [Type in CommandType]: CommandKind<CommandPayload<Type>> } = commands;

function typedPayloadSchema(type: CommandType) {
  return z.object({ type: z.literal(type), payload: commandKinds[type].payload });
}

const [firstType, ...otherTypes] = commandTypes;

// Built from a list, the union's inferred type no longer ties each type to its payload; the map above does.
export const typedCommandPayloadSchema = z.lazy(() =>
  z.discriminatedUnion('type', [typedPayloadSchema(firstType), ...otherTypes.map(typedPayloadSchema)]),
) as z.ZodType<TypedCommandPayload>;
