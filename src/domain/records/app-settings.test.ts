import { expect, it } from 'vitest';
import { defaultMoneyConfig } from '../format/money';
import { appSettingsSchema, defaultSeasonSellingMonths, emptyHiddenTagOptions } from './app-settings';

const oldest = { id: 'app', seedVersion: 1, roleProfiles: [], createdAt: 1, updatedAt: 1 };

it('fills in everything that the oldest settings lack', () => {
  expect(appSettingsSchema.parse(oldest)).toEqual({
    ...oldest,
    featureFlags: {},
    moneyConfig: defaultMoneyConfig,
    paymentMethodLabels: {},
    seasonSellingMonths: defaultSeasonSellingMonths,
    hiddenTagOptions: emptyHiddenTagOptions(),
  });
});

it('gives each settings record defaults of its own', () => {
  appSettingsSchema.parse(oldest).seasonSellingMonths.winter.push(2);
  expect(appSettingsSchema.parse(oldest).seasonSellingMonths.winter).toEqual([10, 11, 12, 1]);
});

it('completes a partial money configuration', () => {
  const settings = appSettingsSchema.parse({ ...oldest, moneyConfig: { currency: 'KGS' } });
  expect(settings.moneyConfig).toEqual({ ...defaultMoneyConfig, currency: 'KGS' });
});

const seasons = defaultSeasonSellingMonths;
const hidden = emptyHiddenTagOptions();

it.each([
  [true, 'options that differ only in case', { hiddenTagOptions: { ...hidden, cut: ['Slim', 'slim'] } }],
  [false, 'the same option twice', { hiddenTagOptions: { ...hidden, cut: ['Slim', 'Slim'] } }],
  [false, '101 options', { hiddenTagOptions: { ...hidden, fabric: Array.from({ length: 101 }, String) } }],
  [false, 'an unknown garment', { hiddenTagOptions: { ...hidden, garmentType: ['boat'] } }],
  [false, 'a thirteenth month', { seasonSellingMonths: { ...seasons, winter: [13] } }],
  [false, 'a month twice in one season', { seasonSellingMonths: { ...seasons, winter: [10, 10] } }],
  [false, 'a price step of nothing', { moneyConfig: { priceStep: 0 } }],
  [false, 'a currency label of 17 characters', { moneyConfig: { label: 'x'.repeat(17) } }],
  [false, 'another id', { id: 'application' }],
])('%s for %s', (isValid, _name, changes) => {
  expect(appSettingsSchema.safeParse({ ...oldest, ...changes }).success).toBe(isValid);
});
