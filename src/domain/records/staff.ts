import { z } from 'zod';
import { userRoleSchema } from './app-settings';
import {
  emailSchema,
  nonNegativeSafeIntegerSchema,
  record,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { textLengthLimits } from './limits';
import { storeColorSchema, storeNameSchema, storeStatusSchema } from './stores';

const personNameSchema = trimmedText(textLengthLimits.short);

/** The name under which the screens show a member of the business. */
export const businessStaffProfileSchema = record(() => ({
  membershipId: uuidSchema,
  userId: uuidSchema,
  displayName: personNameSchema,
  updatedAt: timestampSchema,
}));
export type BusinessStaffProfile = z.infer<typeof businessStaffProfileSchema>;

export const staffUserSchema = record(() => ({
  membershipId: uuidSchema,
  userId: uuidSchema,
  username: personNameSchema,
  displayName: personNameSchema,
  email: emailSchema.nullable(),
  role: userRoleSchema,
  isActive: z.boolean(),
  activeStoreAssignment: record(() => ({ id: uuidSchema, storeId: uuidSchema, updatedAt: timestampSchema }))
    .nullable()
    .default(null),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type StaffUser = z.infer<typeof staffUserSchema>;

export const staffStoreSummarySchema = record(() => ({
  id: uuidSchema,
  name: storeNameSchema,
  color: storeColorSchema,
  status: storeStatusSchema,
  primaryStockLocationId: uuidSchema,
  activeSellerCount: nonNegativeSafeIntegerSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type StaffStoreSummary = z.infer<typeof staffStoreSummarySchema>;

export const staffAuditActionSchema = z.enum([
  'seller-created',
  'seller-deactivated',
  'seller-reactivated',
  'seller-password-reset',
  'seller-store-moved',
  'staff-display-name-updated',
]);
export type StaffAuditAction = z.infer<typeof staffAuditActionSchema>;

export const staffAuditEventSchema = record(() => ({
  id: uuidSchema,
  actorUserId: uuidSchema,
  actorMembershipId: uuidSchema.nullable(),
  targetUserId: uuidSchema,
  targetMembershipId: uuidSchema,
  action: staffAuditActionSchema,
  note: z.string().trim().max(textLengthLimits.text).nullable(),
  createdAt: timestampSchema,
}));
export type StaffAuditEvent = z.infer<typeof staffAuditEventSchema>;

export const staffDirectoryResponseSchema = record(() => ({
  users: z.array(staffUserSchema),
  stores: z.array(staffStoreSummarySchema),
  auditEvents: z.array(staffAuditEventSchema),
}));
export type StaffDirectoryResponse = z.infer<typeof staffDirectoryResponseSchema>;

export const staffUserResponseSchema = record(() => ({ user: staffUserSchema }));
export type StaffUserResponse = z.infer<typeof staffUserResponseSchema>;

export const staffProfilesResponseSchema = record(() => ({
  businessId: uuidSchema,
  profiles: z.array(businessStaffProfileSchema),
}));
export type StaffProfilesResponse = z.infer<typeof staffProfilesResponseSchema>;
