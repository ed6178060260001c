import { z } from 'zod';
import { parseDayKey } from '../format/days';
import { addSafeIntegers } from '../format/integers';
import { productTextLimits, textLengthLimits } from './limits';

// The page's content-security policy forbids compiled code, so schemas are interpreted.
z.config({ jitless: true });

// There are hundreds of schemas, and the first screen needs a few: each shape is a function, called when its schema
// first reads something.

/**
 * A stored record. Fields that this version does not know are kept, so that what a newer client wrote
 * survives a save here; the type names only the known ones.
 */
export function record<Shape extends z.ZodRawShape>(shape: () => Shape): z.ZodLazy<z.ZodObject<Shape>> {
  return z.lazy(() => z.looseObject(shape()) as unknown as z.ZodObject<Shape>);
}

/** A command payload: members that it does not name are dropped at its top level. */
export function payload<Shape extends z.ZodRawShape>(shape: () => Shape): z.ZodLazy<z.ZodObject<Shape>> {
  return z.lazy(() => z.object(shape()));
}

export const uuidPattern = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;
export const uuidSchema = z.string().trim().regex(uuidPattern, 'Invalid database UUID.');
/** A link to another record; rows written before the link existed have none. */
export const linkedIdSchema = uuidSchema.nullable().default(null);
/** The owning business, which the server fills in. */
export const businessIdSchema = uuidSchema.nullish();

export const int32Min = -2_147_483_648;
export const int32Max = 2_147_483_647;

export const safeIntegerSchema = z.int();
export const nonNegativeSafeIntegerSchema = safeIntegerSchema.min(0);
export const int32Schema = safeIntegerSchema.min(int32Min).max(int32Max);
/** Without the lowest Int32, so that every quantity can be negated. */
export const signedQuantitySchema = safeIntegerSchema.min(-int32Max).max(int32Max);
export const nonNegativeInt32Schema = safeIntegerSchema.min(0).max(int32Max);
export const positiveInt32Schema = safeIntegerSchema.min(1).max(int32Max);

/** Milliseconds since the Unix epoch; no date goes beyond. */
export const timestampSchema = nonNegativeSafeIntegerSchema.max(8_640_000_000_000_000);
export const dayKeySchema = z.string().refine(isValidDayKey, 'Некорректная календарная дата.');

/** Whole units of the business's currency. */
export const moneySchema = nonNegativeSafeIntegerSchema;
export const signedMoneySchema = safeIntegerSchema;
export const positiveMoneySchema = safeIntegerSchema.min(1);
/** In procurement a scaled decimal: the value times 10,000. */
export const localAmountSchema = nonNegativeSafeIntegerSchema;
export const positiveLocalAmountSchema = safeIntegerSchema.min(1);

/** Text that is trimmed first and must then hold 1 to maxLength characters. */
export function trimmedText(maxLength: number) {
  return z.string().trim().min(1).max(maxLength);
}

export const nonBlankTextSchema = z.string().trim().min(1);
export const optionalTextSchema = trimmedText(textLengthLimits.text).nullable();
export const optionalShortTextSchema = trimmedText(textLengthLimits.short).nullable();
export const optionalCategorySchema = trimmedText(productTextLimits.category).nullable();
export const colorNameSchema = trimmedText(productTextLimits.color);
export const emailSchema = z.string().trim().max(textLengthLimits.email).regex(z.regexes.email);

export function isValidDayKey(text: string): boolean {
  return parseDayKey(text) !== null && !text.startsWith('0000');
}

type Key = string | number | null | undefined;
type Path = (string | number)[];

/** Items without a key are no duplicates of each other. */
export function rejectDuplicateIdentifiers<Item>(
  context: z.RefinementCtx,
  items: readonly Item[],
  keyOf: (item: Item) => Key,
  path: Path,
  message = 'Duplicate identifiers are not allowed.',
): void {
  const keys = items.map(keyOf).filter(isPresent);
  if (new Set(keys).size < keys.length) context.addIssue({ code: 'custom', path, message });
}

export function rejectIdentifiersInBothCollections<First, Second>({
  context,
  first,
  firstKeyOf,
  second,
  secondKeyOf,
  path,
  message = 'The same identifier cannot appear in both collections.',
}: {
  context: z.RefinementCtx;
  first: readonly First[];
  firstKeyOf: (item: First) => Key;
  second: readonly Second[];
  secondKeyOf: (item: Second) => Key;
  path: Path;
  message?: string;
}): void {
  const firstKeys = new Set(first.map(firstKeyOf));
  if (second.map(secondKeyOf).some((key) => isPresent(key) && firstKeys.has(key))) {
    context.addIssue({ code: 'custom', path, message });
  }
}

export function limitCombinedCollectionSize(
  context: z.RefinementCtx,
  limit: number,
  path: Path,
  collections: readonly (readonly unknown[])[],
): void {
  const size = collections.reduce(
    (sum, collection) => addSafeIntegers(sum, collection.length, 'Combined collection size'),
    0,
  );
  if (size > limit) {
    context.addIssue({ code: 'custom', path, message: `Combined collection size cannot exceed ${limit}.` });
  }
}

export function limitRecordKeyCount(
  context: z.RefinementCtx,
  object: object,
  limit: number,
  path: Path,
): void {
  if (Object.keys(object).length > limit) {
    context.addIssue({ code: 'custom', path, message: `Record cannot contain more than ${limit} keys.` });
  }
}

function isPresent<Value>(value: Value | null | undefined): value is Value {
  return value !== null && value !== undefined;
}
