import { useId, useState } from 'react';
import { formatScaledAmountWithCurrency } from '../../../domain/format/scaled-decimals';
import { FormSheet } from '../../../ui/FormSheet';
import { useLocale } from '../../../ui/LocaleProvider';
import { MoneyText } from '../../../ui/Money';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { archivePurchase } from '../../commands/purchase-archive';
import { NoteField } from '../../ui/NoteField';
import type { PurchaseDetailView } from '../model/purchase-detail';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';

/** What becomes of the amount that the purchase added to its supplier's balance. */
type ArchiveTreatment = 'offset' | 'preserve';

interface ArchiveSheetProps {
  view: PurchaseDetailView;
  syncRefusal: string | null;
  onClose: () => void;
}

export function ArchiveSheet({ view, syncRefusal, onClose }: ArchiveSheetProps) {
  const t = useText(translatePurchaseDetailText);
  const [chosen, setChosen] = useState<ArchiveTreatment>('offset');
  const [reason, setReason] = useState('');
  const treatment = view.hasActiveStockEffect ? 'preserve' : chosen;
  const submit = useSheetSubmit({
    save: () =>
      archivePurchase(view.bundle.purchase.id, reason, { offsetSupplierBalance: treatment === 'offset' }),
    failureText: t('mobilePurchaseDetail.error.archive'),
    onSaved: onClose,
    refusal: syncRefusal,
  });
  return (
    <FormSheet
      title={t('mobilePurchaseDetail.archive.title')}
      description={t('mobilePurchaseDetail.archive.description')}
      descriptionMode="visible"
      submit={submit}
      submitLabel={t('mobilePurchaseDetail.archive.submit')}
      busyLabel={t('mobilePurchaseDetail.archive.pending')}
      isDisabled={reason.trim() === ''}
      isDanger
      onClose={onClose}
    >
      <TreatmentChoice view={view} value={treatment} onChange={setChosen} />
      <NoteField
        label={t('mobilePurchaseDetail.archive.reason')}
        placeholder={t('mobilePurchaseDetail.archive.reasonPlaceholder')}
        value={reason}
        onText={setReason}
      />
    </FormSheet>
  );
}

interface TreatmentChoiceProps {
  view: PurchaseDetailView;
  value: ArchiveTreatment;
  onChange: (treatment: ArchiveTreatment) => void;
}

function TreatmentChoice({ view, value, onChange }: TreatmentChoiceProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const name = useId();
  const details: Record<ArchiveTreatment, string> = {
    offset: offsetDetail(),
    preserve: t('mobilePurchaseDetail.archive.preserveDetail'),
  };

  function offsetDetail(): string {
    const { hasActiveStockEffect, supplierContribution, supplierCurrency } = view;
    if (hasActiveStockEffect) return t('mobilePurchaseDetail.archive.offsetBlocked');
    if (supplierContribution === 0) return t('mobilePurchaseDetail.archive.alreadyZero');
    const amount = formatScaledAmountWithCurrency(Math.abs(supplierContribution), supplierCurrency, locale);
    return t('mobilePurchaseDetail.archive.offsetAmount', { amount });
  }

  return (
    <fieldset className="grid gap-2">
      <legend className="mb-1 text-small font-medium">{t('mobilePurchaseDetail.archive.treatment')}</legend>
      {(['offset', 'preserve'] as const).map((treatment) => (
        <label
          key={treatment}
          className="cursor-pointer rounded-field border-[1.5px] border-transparent bg-sunken px-3.5 py-2 transition-colors has-checked:border-action has-checked:bg-action-tint has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-focus has-disabled:cursor-not-allowed has-disabled:bg-disabled has-disabled:text-on-disabled"
        >
          <input
            type="radio"
            className="peer sr-only"
            name={name}
            checked={treatment === value}
            disabled={treatment === 'offset' && view.hasActiveStockEffect}
            onChange={() => onChange(treatment)}
          />
          <span className="block font-medium peer-checked:text-action-ink">
            {t(`mobilePurchaseDetail.archive.${treatment}Title`)}
          </span>
          <span className="block text-small">
            <MoneyText>{details[treatment]}</MoneyText>
          </span>
        </label>
      ))}
    </fieldset>
  );
}
