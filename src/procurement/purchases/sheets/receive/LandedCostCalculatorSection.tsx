// Foreign money and its rates stand above the seam, below it what a piece costs in our own.
import { useState } from 'react';
import { formatMoneyAmount, getActiveMoneyConfig, getCurrencyLabel } from '../../../../domain/format/money';
import { formatScaledAmountWithCurrency } from '../../../../domain/format/scaled-decimals';
import type { SupplierCurrency } from '../../../../domain/records/procurement';
import { Alert } from '../../../../ui/Alert';
import { Band } from '../../../../ui/Band';
import { Fold } from '../../../../ui/Fold';
import { useLocale } from '../../../../ui/LocaleProvider';
import { Money } from '../../../../ui/Money';
import { NumberField } from '../../../../ui/NumberField';
import { Seam } from '../../../../ui/Seam';
import { showWhole } from '../../../../ui/show-whole';
import { useText } from '../../../../ui/use-text';
import {
  automaticCostText,
  hasAllCostFields,
  landedCostFormula,
  suggestedReceiveUnitCost,
} from './landed-cost-form';
import type { CostFields, ReceiveForm, TypedReceipt } from './receive-form';
import { translateReceiveText } from './receive-texts';

/** For whoever types the price; the form stands still under other fields, and where it opens. */
function showUnderPrice(alert: HTMLElement | null) {
  if (alert?.previousElementSibling?.contains(document.activeElement)) showWhole(alert);
}

interface CostSectionProps {
  form: CostFields & Pick<ReceiveForm, 'manualFinalUnitCostUzs'>;
  supplierCurrency: SupplierCurrency;
  amountToCorrect: number;
  onChange: (typed: TypedReceipt) => void;
}

export function LandedCostCalculatorSection({
  form,
  supplierCurrency,
  amountToCorrect,
  onChange,
}: CostSectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReceiveText);
  const [isOpenFirst] = useState(() => !hasAllCostFields(form) || amountToCorrect !== 0);
  const { currency, costRoundingStep } = getActiveMoneyConfig();
  const ownUnit = getCurrencyLabel(locale);
  const cost = suggestedReceiveUnitCost(form);
  const figure = { required: true, kind: 'decimal', labelAt: 'wideSide' } as const;
  const rate = { ...figure, kind: 'positiveDecimal', prefix: '1 USD =' } as const;
  return (
    <Band title={t('mobileProcurement.receive.cost.section')}>
      <Fold
        title={t('mobileProcurement.receive.cost.title')}
        summary={automaticCostText(form, locale)}
        defaultOpen={isOpenFirst}
      >
        <div className="grid gap-2 px-4 pt-1 pb-4">
          <NumberField
            {...figure}
            label={t('mobileProcurement.receive.cost.productPrice')}
            unit={supplierCurrency}
            value={form.actualUnitPriceLocal}
            onText={(actualUnitPriceLocal) => onChange({ actualUnitPriceLocal })}
          />
          {amountToCorrect !== 0 && (
            <Alert tone="info" ref={showUnderPrice} className="scroll-mb-4">
              {t('mobileProcurement.receive.cost.amountToCorrect', {
                // As the correction reads it: without groups of digits.
                amount: formatScaledAmountWithCurrency(amountToCorrect, supplierCurrency),
              })}
            </Alert>
          )}
          <NumberField
            {...figure}
            label={t('mobileProcurement.receive.cost.cargoPerPiece')}
            unit="USD"
            value={form.cargoUsdPerUnit}
            onText={(cargoUsdPerUnit) => onChange({ cargoUsdPerUnit })}
          />
          <NumberField
            {...rate}
            label={t('mobileProcurement.receive.cost.localRate')}
            unit={supplierCurrency}
            value={form.usdToLocalRate}
            onText={(usdToLocalRate) => onChange({ usdToLocalRate })}
          />
          <NumberField
            {...rate}
            label={t('mobileProcurement.receive.cost.uzsRate', { currency })}
            unit={ownUnit}
            value={form.usdToUzsRate}
            onText={(usdToUzsRate) => onChange({ usdToUzsRate })}
          />
          {cost !== null && (
            <div>
              <div className="text-right text-small wrap-anywhere text-ink-muted">
                {landedCostFormula(form)}
              </div>
              <Seam className="mt-1" />
              <div className="flex flex-wrap items-baseline justify-between gap-x-3">
                <span className="min-w-0 flex-[1_1_8rem] text-small text-ink-muted">
                  {t('mobileProcurement.receive.cost.rounded', {
                    step: formatMoneyAmount(costRoundingStep, locale).replaceAll(' ', '\u00a0'),
                  })}
                </span>
                <Money size="title" className="ml-auto">
                  {formatMoneyAmount(cost, locale)}
                </Money>
              </div>
            </div>
          )}
          <NumberField
            kind="money"
            className="mt-1"
            label={t('mobileProcurement.receive.cost.manualField', { currency })}
            placeholder={t('mobileProcurement.receive.cost.autoPlaceholder')}
            unit={ownUnit}
            value={form.manualFinalUnitCostUzs}
            onText={(manualFinalUnitCostUzs) => onChange({ manualFinalUnitCostUzs })}
          />
        </div>
      </Fold>
    </Band>
  );
}
