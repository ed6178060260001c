// What one piece costs in the business's own money, out of figures that are still being typed.
import { formatMoneyAmount, getActiveMoneyConfig, tryParseMoneyInput } from '../../../../domain/format/money';
import { parseScaledDecimal } from '../../../../domain/format/scaled-decimals';
import type { UiLocale } from '../../../../domain/text/translate';
import { calculateLandedCost } from '../../../rules/landed-cost';
import type { CostFields, ReceiveForm } from './receive-form';
import { translateReceiveText } from './receive-texts';

/** Null until all four figures can be read. An empty freight is no figure yet: it may be forgotten. */
export function suggestedReceiveUnitCost(
  form: CostFields,
  costRoundingStep = getActiveMoneyConfig().costRoundingStep,
): number | null {
  if (!hasAllCostFields(form)) return null;
  try {
    return calculateLandedCost({
      actualUnitPriceLocal: parseScaledDecimal(form.actualUnitPriceLocal),
      cargoUsdPerUnit: parseScaledDecimal(form.cargoUsdPerUnit),
      usdToLocalRate: parseScaledDecimal(form.usdToLocalRate, { allowZero: false }),
      usdToUzsRate: parseScaledDecimal(form.usdToUzsRate, { allowZero: false }),
      costRoundingStep,
    }).suggestedUnitCostUzs;
  } catch {
    return null;
  }
}

export function hasAllCostFields(form: CostFields): boolean {
  return [form.actualUnitPriceLocal, form.cargoUsdPerUnit, form.usdToLocalRate, form.usdToUzsRate].every(
    (typed) => typed !== '',
  );
}

export function automaticCostText(form: CostFields, locale: UiLocale): string {
  const cost = suggestedReceiveUnitCost(form);
  return cost === null
    ? translateReceiveText(locale, 'mobileProcurement.receive.cost.missing')
    : translateReceiveText(locale, 'mobileProcurement.receive.cost.autoSummary', {
        amount: formatMoneyAmount(cost, locale),
      });
}

/** What the receipt will be booked at. */
export function receiveCostSummaryText(
  form: CostFields & Pick<ReceiveForm, 'manualFinalUnitCostUzs'>,
  locale: UiLocale,
): string {
  if (form.manualFinalUnitCostUzs.trim() === '') return automaticCostText(form, locale);
  const { amount, errorMessage } = tryParseMoneyInput(form.manualFinalUnitCostUzs, locale);
  return errorMessage === null
    ? translateReceiveText(locale, 'mobileProcurement.receive.cost.manualSummary', {
        amount: formatMoneyAmount(amount, locale),
      })
    : translateReceiveText(locale, 'mobileProcurement.receive.cost.manualInvalid');
}

/** As typed, so that the owner finds his figures again. */
export function landedCostFormula(form: CostFields): string {
  const { actualUnitPriceLocal, usdToLocalRate, cargoUsdPerUnit, usdToUzsRate } = form;
  return `(${actualUnitPriceLocal} / ${usdToLocalRate} + ${cargoUsdPerUnit}) × ${usdToUzsRate}`;
}
