import type { MoneyConfig } from '../../domain/format/money';
import { getActiveMoneyConfig } from '../../domain/format/money';
import type { AppSettings } from '../../domain/records/app-settings';
import { loadLocalAppSettings } from '../../store/table-readers';
import { useLiveQuery } from '../../ui/use-live-query';

/** Switches that the server sends with the settings; no screen sets them. */
const salesFeatureFlags = { directPriceInput: 'sales.directPriceInput' } as const;

function isFeatureFlagOn(flags: AppSettings['featureFlags'] | undefined, flag: string): boolean {
  return flags?.[flag] === true;
}

export interface SaleSettings {
  moneyConfig: MoneyConfig;
  usesDirectPriceInput: boolean;
}

export function useSaleSettings(): SaleSettings {
  const settings = useLiveQuery(() => loadLocalAppSettings());
  return {
    moneyConfig: settings?.moneyConfig ?? getActiveMoneyConfig(),
    usesDirectPriceInput: isFeatureFlagOn(settings?.featureFlags, salesFeatureFlags.directPriceInput),
  };
}
