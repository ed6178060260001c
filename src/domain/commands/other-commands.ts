import type { z } from 'zod';
import { appSettingsSchema, tagOptionChangeSchema } from '../records/app-settings';
import { customerSchema } from '../records/customers';
import { expenseCategorySchema, expenseSchema } from '../records/expenses';
import { payload, timestampSchema, uuidSchema } from '../records/fields';
import { saleDraftSchema } from '../records/sale-drafts';
import { command, independent, nothing } from './command-kind';
import { ledgerDesktopIntentSchema } from './desktop-intents';
import { keys } from './record-keys';
import { atCreation, atUpdate, deletes, upserts } from './row-changes';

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

export const otherCommands = {
  'customer.upsert': command({
    payload: customerUpsertPayloadSchema,
    rows: ({ customer }, createdAt) => upserts('customers', [customer], createdAt),
    creates: ({ customer }, isNewCustomer) => keys('customers', isNewCustomer ? [customer.id] : []),
    needs: nothing,
    stores: null,
  }),
  'customer.delete': command({
    payload: customerDeletePayloadSchema,
    rows: ({ customerId }, createdAt) => deletes('customers', [customerId], createdAt),
    ...independent,
    stores: null,
  }),
  // Carts stay on the device.
  'draft.upsert': command({
    payload: draftUpsertPayloadSchema,
    rows: nothing,
    ...independent,
    stores: ['draft.storeId'],
  }),
  'draft.delete': command({
    payload: draftDeletePayloadSchema,
    rows: nothing,
    ...independent,
    stores: null,
  }),
  'expenseCategory.upsert': command({
    payload: expenseCategoryUpsertPayloadSchema,
    rows: ({ category }) => upserts('expenseCategories', [category], atUpdate),
    ...independent,
    stores: null,
  }),
  'expense.create': command({
    payload: expenseCreatePayloadSchema,
    rows: ({ expense }) => upserts('expenses', [expense], atCreation),
    ...independent,
    stores: ['expense.storeId'],
  }),
  'expense.delete': command({
    payload: expenseDeletePayloadSchema,
    rows: ({ expenseId }, createdAt) => deletes('expenses', [expenseId], createdAt),
    ...independent,
    stores: null,
  }),
  'settings.update-seasons': command({
    payload: settingsUpdateSeasonsPayloadSchema,
    rows: ({ appSettings }) => upserts('appSettings', [appSettings], atUpdate),
    ...independent,
    stores: null,
  }),
  'settings.update-tag-options': command({
    payload: settingsUpdateTagOptionsPayloadSchema,
    rows: ({ appSettings }) => upserts('appSettings', [appSettings], atUpdate),
    ...independent,
    stores: null,
  }),
};
