import { z } from 'zod';
import {
  businessIdSchema,
  int32Schema,
  linkedIdSchema,
  nonNegativeInt32Schema,
  nonNegativeSafeIntegerSchema,
  record,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { textLengthLimits } from './limits';

// The server alone writes the records of this file.

export const storeStatusSchema = z.enum(['active', 'inactive']);
export type StoreStatus = z.infer<typeof storeStatusSchema>;

export const storeNameSchema = trimmedText(textLengthLimits.short);
export const storeColorSchema = trimmedText(32).nullable();

export const storeSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  name: storeNameSchema,
  color: storeColorSchema.default(null),
  status: storeStatusSchema,
  sortOrder: int32Schema,
  /** Where the store keeps what it can sell. */
  primaryStockLocationId: uuidSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type Store = z.infer<typeof storeSchema>;

export const storeLocationAccessSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  storeId: uuidSchema,
  locationId: uuidSchema,
  canViewStock: z.boolean(),
  canTransferFrom: z.boolean(),
  canReceiveInto: z.boolean(),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type StoreLocationAccess = z.infer<typeof storeLocationAccessSchema>;

export const storeStoragePreferenceSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  storeId: uuidSchema,
  locationId: uuidSchema,
  priority: nonNegativeInt32Schema,
  isQuickAccess: z.boolean(),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type StoreStoragePreference = z.infer<typeof storeStoragePreferenceSchema>;

export const businessMembershipStoreAssignmentSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  membershipId: uuidSchema,
  storeId: uuidSchema,
  isActive: z.boolean(),
  assignedByUserId: linkedIdSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type BusinessMembershipStoreAssignment = z.infer<typeof businessMembershipStoreAssignmentSchema>;

export const membershipStoreScopeEpochSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  membershipId: uuidSchema,
  /** Raised whenever the stores that the member may see change. */
  scopeEpoch: nonNegativeSafeIntegerSchema,
  updatedAt: timestampSchema,
}));
export type MembershipStoreScopeEpoch = z.infer<typeof membershipStoreScopeEpochSchema>;
