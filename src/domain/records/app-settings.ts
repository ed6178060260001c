import { z } from 'zod';
import { defaultMoneyConfig, moneyCurrencies } from '../format/money';
import {
  nonNegativeInt32Schema,
  positiveMoneySchema,
  record,
  rejectDuplicateIdentifiers,
  safeIntegerSchema,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { textLengthLimits } from './limits';
import { garmentTypeSchema } from './products';

export const userRoleSchema = z.enum(['owner', 'seller']);
export type UserRole = z.infer<typeof userRoleSchema>;

export const roleProfileSchema = record(() => ({
  id: uuidSchema,
  role: userRoleSchema,
  label: trimmedText(textLengthLimits.short),
}));
export type RoleProfile = z.infer<typeof roleProfileSchema>;

export const moneyCurrencySchema = z.enum(moneyCurrencies);
export type MoneyCurrency = z.infer<typeof moneyCurrencySchema>;

export const moneyConfigSchema = record(() => ({
  currency: moneyCurrencySchema.default(defaultMoneyConfig.currency),
  label: trimmedText(16).default(defaultMoneyConfig.label),
  priceStep: positiveMoneySchema.default(defaultMoneyConfig.priceStep),
  costRoundingStep: positiveMoneySchema.default(defaultMoneyConfig.costRoundingStep),
}));

export const paymentMethods = ['cash', 'card', 'transfer', 'other'] as const;
const paymentMethodLabelSchema = trimmedText(textLengthLimits.paymentMethodLabel).optional();
type LabelShape = Record<(typeof paymentMethods)[number], typeof paymentMethodLabelSchema>;

/** The business's own names of the payment methods. */
export const paymentMethodLabelsSchema = record(
  () => Object.fromEntries(paymentMethods.map((method) => [method, paymentMethodLabelSchema])) as LabelShape,
);
export type PaymentMethodLabels = z.infer<typeof paymentMethodLabelsSchema>;

const monthsSchema = z.array(safeIntegerSchema.min(1).max(12)).max(12);

/** The months in which each season sells, January being 1. */
export const seasonSellingMonthsSchema = record(() => ({
  winter: monthsSchema,
  demi: monthsSchema,
  summer: monthsSchema,
})).superRefine(({ winter, demi, summer }, context) => {
  rejectDuplicateIdentifiers(context, winter, Number, ['winter']);
  rejectDuplicateIdentifiers(context, demi, Number, ['demi']);
  rejectDuplicateIdentifiers(context, summer, Number, ['summer']);
});
export type SeasonSellingMonths = z.infer<typeof seasonSellingMonthsSchema>;

export const defaultSeasonSellingMonths: SeasonSellingMonths = {
  winter: [10, 11, 12, 1],
  demi: [1, 2, 3, 8, 9, 10],
  summer: [3, 4, 5, 6, 7, 8],
};

export function copyDefaultSeasonSellingMonths(): SeasonSellingMonths {
  return structuredClone(defaultSeasonSellingMonths);
}

export const maxTagOptionsPerGroup = 100;
export const tagOptionGroups = ['garmentType', 'cut', 'fabric', 'details', 'style'] as const;
export type TagOptionGroup = (typeof tagOptionGroups)[number];

const tagOptionSchema = trimmedText(textLengthLimits.short);
const tagOptionsSchema = z.array(tagOptionSchema).max(maxTagOptionsPerGroup);

/** The tag options that the owner no longer wants to be offered. */
export const hiddenTagOptionsSchema = record(() => ({
  garmentType: z.array(garmentTypeSchema).max(maxTagOptionsPerGroup),
  cut: tagOptionsSchema,
  fabric: tagOptionsSchema,
  details: tagOptionsSchema,
  style: tagOptionsSchema,
})).superRefine((hidden, context) => {
  for (const group of tagOptionGroups) {
    rejectDuplicateIdentifiers<string>(context, hidden[group], String, [group]);
  }
});
export type HiddenTagOptions = z.infer<typeof hiddenTagOptionsSchema>;

export function emptyHiddenTagOptions(): HiddenTagOptions {
  return { garmentType: [], cut: [], fabric: [], details: [], style: [] };
}

export const tagOptionChangeSchema = record(() => ({
  group: z.enum(tagOptionGroups),
  value: tagOptionSchema,
  hidden: z.boolean(),
}));
export type TagOptionChange = z.infer<typeof tagOptionChangeSchema>;

/** The one settings record of the business. */
export const appSettingsSchema = record(() => ({
  id: z.literal('app'),
  /** Version of the demo data that was put into this database. */
  seedVersion: nonNegativeInt32Schema,
  roleProfiles: z.array(roleProfileSchema),
  featureFlags: z.record(z.string(), z.boolean()).default(() => ({})),
  moneyConfig: moneyConfigSchema.prefault({}),
  paymentMethodLabels: paymentMethodLabelsSchema.default(() => ({})),
  seasonSellingMonths: seasonSellingMonthsSchema.default(copyDefaultSeasonSellingMonths),
  hiddenTagOptions: hiddenTagOptionsSchema.default(emptyHiddenTagOptions),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type AppSettings = z.infer<typeof appSettingsSchema>;
