import { z } from 'zod';
import { userRoleSchema } from './app-settings';
import {
  emailSchema,
  nonBlankTextSchema,
  nonNegativeSafeIntegerSchema,
  record,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { textLengthLimits } from './limits';

export const sessionUserSchema = record(() => ({
  id: uuidSchema,
  username: trimmedText(textLengthLimits.short),
  displayName: trimmedText(textLengthLimits.short).nullish(),
  email: emailSchema.nullish(),
  /** The user has to set a new password before working. */
  passwordChangeRequired: z.boolean().default(false),
  membershipId: uuidSchema.nullish(),
  businessId: uuidSchema.nullish(),
  businessSlug: trimmedText(textLengthLimits.short).nullish(),
  businessDisplayName: trimmedText(textLengthLimits.name).nullish(),
  role: userRoleSchema,
}));
export type SessionUser = z.infer<typeof sessionUserSchema>;

export const authSessionSchema = record(() => ({
  id: z.literal('session'),
  token: nonBlankTextSchema,
  refreshToken: nonBlankTextSchema.nullish(),
  /** Set while a refresh is under way, so that a repeated one is known as the same. */
  refreshRotationRequestId: uuidSchema.nullish(),
  user: sessionUserSchema,
  issuedAt: timestampSchema,
  expiresAt: timestampSchema,
  refreshTokenExpiresAt: timestampSchema.nullish(),
}));
export type AuthSession = z.infer<typeof authSessionSchema>;

export const loginResponseSchema = record(() => ({
  ...authSessionSchema.unwrap().shape,
  /** The business data on this device has to go before the session is used. */
  discardLocalBusinessStateOnLogin: z.boolean().default(false),
}));
export type LoginResponse = z.infer<typeof loginResponseSchema>;

/** Whose data the local tables hold. */
export const localDataOwnerSchema = record(() => ({
  id: z.literal('owner'),
  userId: uuidSchema,
  businessId: uuidSchema.nullable(),
  /** Where the last full snapshot ended; 0 before the first. */
  snapshotCursor: nonNegativeSafeIntegerSchema,
  updatedAt: timestampSchema,
}));
export type LocalDataOwner = z.infer<typeof localDataOwnerSchema>;

export const storeContextSourceSchema = z.enum([
  'seller-assignment',
  'owner-selected',
  'owner-default',
  'unresolved',
]);
export type StoreContextSource = z.infer<typeof storeContextSourceSchema>;

/** The store that one member works in on this device. */
export const localCurrentStoreContextSchema = record(() => ({
  /** Business, membership and device id, joined by colons. */
  id: nonBlankTextSchema,
  businessId: uuidSchema,
  membershipId: uuidSchema,
  userId: uuidSchema,
  deviceId: uuidSchema,
  storeId: uuidSchema.nullable(),
  source: storeContextSourceSchema,
  /** The member's store scope when the store was chosen. */
  scopeEpoch: nonNegativeSafeIntegerSchema.nullable(),
  updatedAt: timestampSchema,
}));
export type LocalCurrentStoreContext = z.infer<typeof localCurrentStoreContextSchema>;
