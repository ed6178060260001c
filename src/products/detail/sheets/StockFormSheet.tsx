// What receiving, counting and moving one product have in common: which of its variants, a note, and the store that the
// pieces are booked to.
import type { ReactNode } from 'react';
import type { StoreConfirmation } from '../../../catalog/list/use-store-confirmation';
import { variantDifference } from '../../../catalog/variant-labels';
import { textLengthLimits } from '../../../domain/records/limits';
import { UnconfirmedStoreNotice } from '../../../inventory/UnconfirmedStoreNotice';
import { TextAreaField } from '../../../ui/Field';
import { FormSheet } from '../../../ui/FormSheet';
import { useLocale } from '../../../ui/LocaleProvider';
import { SelectField } from '../../../ui/SelectField';
import { type SheetSubmitOptions, useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import { variantName } from '../model/variant-availability';
import type { StockChoices, StockVariant } from './stock-choices';

export interface StockSheetProps {
  choices: StockChoices;
  store: StoreConfirmation;
  onClose: () => void;
}

interface StockFormSheetProps extends StockSheetProps {
  title: string;
  submit: SheetSubmitOptions;
  submitLabel: string;
  /** The button's words while the store still has to be confirmed. */
  confirmLabel?: string;
  isDisabled: boolean;
  variant: StockVariant | null;
  onVariant: (variant: StockVariant) => void;
  note: string;
  onNote: (note: string) => void;
  children: ReactNode;
}

export function StockFormSheet({
  title,
  choices,
  store,
  submit: { save, ...submit },
  submitLabel,
  confirmLabel,
  isDisabled,
  variant,
  onVariant,
  note,
  onNote,
  onClose,
  children,
}: StockFormSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const { variants } = choices;
  const saving = useSheetSubmit({
    ...submit,
    async save() {
      await store.onConfirmCurrentStore();
      await save();
    },
  });
  return (
    <FormSheet
      title={title}
      submit={saving}
      submitLabel={
        store.storeSelectionRequired
          ? (confirmLabel ?? t('mobileProductDetail.actions.confirmAndSave'))
          : submitLabel
      }
      isDisabled={isDisabled || variant === null}
      onClose={onClose}
    >
      {store.storeSelectionRequired && <UnconfirmedStoreNotice currentStoreLabel={store.currentStoreLabel} />}
      <fieldset disabled={saving.isPending} className="contents">
        <SelectField
          label={t('mobileProductDetail.actions.variant')}
          placeholder={t(
            `mobileProductDetail.actions.${variantDifference(variants) === 'size' ? 'selectSize' : 'selectVariant'}`,
          )}
          options={variants.map((row) => ({ value: row.id, label: variantName(row, locale) }))}
          value={variant?.id ?? null}
          onChange={(id) => {
            const chosen = variants.find((candidate) => candidate.id === id);
            if (chosen) onVariant(chosen);
          }}
        />
        {children}
        <TextAreaField
          label={t('mobileProductDetail.actions.note')}
          placeholder={t('mobileProductDetail.actions.optional')}
          maxLength={textLengthLimits.text}
          value={note}
          onText={onNote}
        />
      </fieldset>
    </FormSheet>
  );
}
