import { useRef } from 'react';
import { procurementTextLimits } from '../../domain/records/limits';
import type { Supplier, SupplierRegion } from '../../domain/records/procurement';
import { Field } from '../../ui/Field';
import { FormSheet } from '../../ui/FormSheet';
import { SelectField } from '../../ui/SelectField';
import { useRecordForm } from '../../ui/use-record-form';
import { useSheetSubmit } from '../../ui/use-sheet-submit';
import type { SingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { saveSupplier, supplierFieldsOf } from '../commands/suppliers';
import { NoteField } from '../ui/NoteField';
import { translateSupplierText } from './supplier-texts';

const regions: readonly SupplierRegion[] = ['china', 'bishkek'];
const newSupplier: ReturnType<typeof supplierFieldsOf> = { name: '', region: 'china', note: '' };

interface SupplierSheetProps {
  /** Null for a new one. */
  supplier: Supplier | null;
  /** Where the sheet has other words. */
  title?: string;
  description?: string;
  notePlaceholder?: string;
  guard?: SingleRun;
  onSaved?: (supplierId: string) => void;
  onClose: () => void;
}

export function SupplierSheet({
  supplier,
  title,
  description,
  notePlaceholder,
  guard,
  onSaved,
  onClose,
}: SupplierSheetProps) {
  const t = useText(translateSupplierText);
  const nameRef = useRef<HTMLInputElement>(null);
  const { fields, opened, change } = useRecordForm(() =>
    supplier ? supplierFieldsOf(supplier) : newSupplier,
  );
  const submit = useSheetSubmit({
    guard,
    async save() {
      const supplierId = await saveSupplier({
        ...fields,
        ...(supplier && { supplierId: supplier.id, opened }),
      });
      onSaved?.(supplierId);
    },
    failureText: t('mobileSupplier.error.save'),
    onSaved: onClose,
  });
  return (
    <FormSheet
      title={
        title ?? t(supplier ? 'mobileProcurement.supplier.editTitle' : 'mobileProcurement.supplier.newTitle')
      }
      description={description ?? t('mobileProcurement.supplier.formDescription')}
      initialFocusRef={nameRef}
      submit={submit}
      isDisabled={fields.name.trim() === ''}
      onClose={onClose}
    >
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
      <NoteField
        placeholder={notePlaceholder ?? t('mobileProcurement.supplier.notePlaceholder')}
        value={fields.note}
        onText={(note) => change({ note })}
      />
    </FormSheet>
  );
}
