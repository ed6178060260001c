import { useId, useRef } from 'react';
import { procurementTextLimits } from '../../domain/records/limits';
import type { Supplier, SupplierRegion } from '../../domain/records/procurement';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Field, TextAreaField } from '../../ui/Field';
import { SelectField } from '../../ui/SelectField';
import { useRecordForm } from '../../ui/use-record-form';
import { useText } from '../../ui/use-text';
import { saveSupplier, supplierFieldsOf } from '../commands/suppliers';
import { ProcurementSheetFooter } from '../ui/ProcurementSheetFooter';
import { useSheetSubmit } from '../ui/use-sheet-submit';
import { translateSupplierText } from './supplier-texts';

const regions: readonly SupplierRegion[] = ['china', 'bishkek'];

interface SupplierEditSheetProps {
  supplier: Supplier;
  onClose: () => void;
}

export function SupplierEditSheet({ supplier, onClose }: SupplierEditSheetProps) {
  const t = useText(translateSupplierText);
  const formId = useId();
  const nameRef = useRef<HTMLInputElement>(null);
  const { fields, opened, change } = useRecordForm(() => supplierFieldsOf(supplier));
  const { isPending, errorText, submit } = useSheetSubmit({
    save: () => saveSupplier({ supplierId: supplier.id, ...fields, opened }),
    failureText: t('mobileSupplier.error.save'),
    onSaved: onClose,
  });
  return (
    <BottomSheet
      title={t('mobileSupplier.edit.title')}
      description={t('mobileSupplier.edit.description')}
      closeDisabled={isPending}
      initialFocusRef={nameRef}
      onClose={onClose}
      footer={
        <ProcurementSheetFooter
          form={formId}
          primaryLabel={t('mobileSupplier.edit.action.save')}
          pendingLabel={t('mobileSupplier.edit.action.saving')}
          isPending={isPending}
          isDisabled={fields.name.trim() === ''}
          onCancel={onClose}
        />
      }
    >
      <form id={formId} onSubmit={submit} className="grid gap-3 pt-1">
        <Field
          ref={nameRef}
          label={t('mobileSupplier.edit.field.name')}
          autoComplete="organization"
          enterKeyHint="done"
          maxLength={procurementTextLimits.supplierName}
          value={fields.name}
          onText={(name) => change({ name })}
        />
        <SelectField
          label={t('mobileSupplier.edit.field.region')}
          options={regions.map((value) => ({ value, label: t(`mobileSupplier.edit.region.${value}`) }))}
          value={fields.region}
          onChange={(region) => change({ region })}
        />
        <TextAreaField
          label={t('mobileSupplier.edit.field.note')}
          placeholder={t('mobileSupplier.edit.notePlaceholder')}
          maxLength={procurementTextLimits.note}
          value={fields.note}
          onText={(note) => change({ note })}
        />
        {errorText && <Alert>{errorText}</Alert>}
      </form>
    </BottomSheet>
  );
}
