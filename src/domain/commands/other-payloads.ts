import type { z } from 'zod';
import { appSettingsSchema, tagOptionChangeSchema } from '../records/app-settings';
import { customerSchema } from '../records/customers';
import { expenseCategorySchema, expenseSchema } from '../records/expenses';
import { payload, timestampSchema, uuidSchema } from '../records/fields';
import { saleDraftSchema } from '../records/sale-drafts';
import { ledgerDesktopIntentSchema } from './desktop-intents';

export const customerUpsertPayloadSchema = payload(() => ({ customer: customerSchema }));
export type CustomerUpsertPayload = z.infer<typeof customerUpsertPayloadSchema>;

export const customerDeletePayloadSchema = payload(() => ({ customerId: uuidSchema }));
export type CustomerDeletePayload = z.infer<typeof customerDeletePayloadSchema>;

export const draftUpsertPayloadSchema = payload(() => ({ draft: saleDraftSchema }));
export type DraftUpsertPayload = z.infer<typeof draftUpsertPayloadSchema>;

export const draftDeletePayloadSchema = payload(() => ({ draftId: uuidSchema, deletedAt: timestampSchema }));
export type DraftDeletePayload = z.infer<typeof draftDeletePayloadSchema>;

export const expenseCategoryUpsertPayloadSchema = payload(() => ({ category: expenseCategorySchema }));
export type ExpenseCategoryUpsertPayload = z.infer<typeof expenseCategoryUpsertPayloadSchema>;

export const expenseCreatePayloadSchema = payload(() => ({
  expense: expenseSchema,
  desktopIntent: ledgerDesktopIntentSchema.optional(),
}));
export type ExpenseCreatePayload = z.infer<typeof expenseCreatePayloadSchema>;

export const expenseDeletePayloadSchema = payload(() => ({ expenseId: uuidSchema }));
export type ExpenseDeletePayload = z.infer<typeof expenseDeletePayloadSchema>;

export const settingsUpdateSeasonsPayloadSchema = payload(() => ({ appSettings: appSettingsSchema }));
export type SettingsUpdateSeasonsPayload = z.infer<typeof settingsUpdateSeasonsPayloadSchema>;

export const settingsUpdateTagOptionsPayloadSchema = payload(() => ({
  appSettings: appSettingsSchema,
  change: tagOptionChangeSchema,
}));
export type SettingsUpdateTagOptionsPayload = z.infer<typeof settingsUpdateTagOptionsPayloadSchema>;
