import { z } from 'zod';
import {
  rejectDuplicateIdentifiers,
  rejectIdentifiersInBothCollections,
  timestampSchema,
  uuidSchema,
} from '../records/fields';

/** A record, or the id of one. */
type Identified = string | { readonly id: string };
type Collections<Name extends string> = { readonly [Field in Name]?: readonly Identified[] };

function identifierOf(item: Identified): string {
  return typeof item === 'string' ? item : item.id;
}

/** Adds an issue at each of the named collections that holds one identifier twice. */
export function rejectRepeatedIds<Name extends string>(
  context: z.RefinementCtx,
  payload: Collections<Name>,
  ...names: readonly Name[]
): void {
  for (const name of names) {
    rejectDuplicateIdentifiers(context, payload[name] ?? [], identifierOf, [name]);
  }
}

/** Adds an issue at the deleted ids when one of them is also the id of a kept record. */
export function rejectKeptAndDeleted<Name extends string>(
  context: z.RefinementCtx,
  payload: Collections<Name>,
  keptName: Name,
  deletedName: Name,
): void {
  rejectIdentifiersInBothCollections({
    context,
    first: payload[keptName] ?? [],
    firstKeyOf: identifierOf,
    second: payload[deletedName] ?? [],
    secondKeyOf: identifierOf,
    path: [deletedName],
  });
}

/**
 * From a record's id to the `updatedAt` of the stored version that the change was based on, by which the
 * server finds conflicts.
 */
export const baseTimesSchema = z.lazy(() => z.record(uuidSchema, timestampSchema)).default({});
