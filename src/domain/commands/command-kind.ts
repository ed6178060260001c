import type { z } from 'zod';
import type { ChangeRecord } from './change-records';
import type { RecordKey } from './record-keys';

/**
 * All that the app must know of one kind of command, but for its words: these stand with those of the synchronization.
 * A stored payload may come from an older version and lack lists that its type names.
 */
export interface CommandKind<Payload, Schema = z.ZodType<Payload>> {
  payload: Schema;
  /** What it changes, in the order in which it is written. */
  rows: (payload: Payload, createdAt: number) => ChangeRecord[];
  /** Later commands that need these records wait until the server has them. */
  creates: (payload: Payload, isNewRecord: boolean) => RecordKey[];
  /** What it reads or changes besides, so that it waits for whatever creates it. */
  needs: (payload: Payload) => RecordKey[];
  /** Where it names a store: a list on the way stands for each of its records. Null when it belongs to no store. */
  stores: readonly StoreField<Payload>[] | null;
}

export function command<Schema extends z.ZodType>(
  kind: CommandKind<z.output<Schema>, Schema>,
): CommandKind<z.output<Schema>, Schema> {
  return kind;
}

export const nothing = () => [];
/** Waits for no record, and none waits for it. */
export const independent = { creates: nothing, needs: nothing };

type StoreMember = 'storeId' | 'initiatingStoreId';

type StoreField<Value> = Value extends readonly (infer Item)[]
  ? StoreField<Item>
  : Value extends object
    ? {
        [Member in keyof Value & string]: Member extends StoreMember
          ? Member
          : `${Member}.${StoreField<NonNullable<Value[Member]>>}`;
      }[keyof Value & string]
    : never;

export function within<Member extends string, Field extends string>(
  member: Member,
  fields: readonly Field[],
): `${Member}.${Field}`[] {
  return fields.map((field) => `${member}.${field}` as const);
}
