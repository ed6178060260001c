import { type FormEvent, useEffect, useRef } from 'react';
import { customerTextLimits } from '../../domain/records/limits';
import { truncateText } from '../../store/field-guards';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
import { focusWithoutScroll } from '../../ui/focus';
import { useLocale } from '../../ui/LocaleProvider';
import { translateSalesText } from '../texts/sales-texts';
import type { CustomerPickerSheetProps } from './picker-types';

export interface CustomerCreateFieldsProps
  extends Pick<
    CustomerPickerSheetProps,
    'createForm' | 'isSaving' | 'PhotoField' | 'onCreateFormChange' | 'onCreateSubmit' | 'onCancelCreate'
  > {
  formId: string;
}

export function CustomerCreateFields({
  formId,
  createForm,
  isSaving,
  PhotoField,
  onCreateFormChange,
  onCreateSubmit,
  onCancelCreate,
}: CustomerCreateFieldsProps) {
  const { locale } = useLocale();
  const nameRef = useRef<HTMLInputElement>(null);
  useEffect(() => {
    if (nameRef.current) focusWithoutScroll(nameRef.current);
  }, []);

  function submit(event: FormEvent) {
    event.preventDefault();
    if (!isSaving) onCreateSubmit();
  }
  const textField = (name: 'name' | 'phone' | 'shopName', maxLength: number) => ({
    value: createForm[name],
    maxLength,
    onChange: (event: { target: HTMLInputElement }) =>
      onCreateFormChange({ ...createForm, [name]: truncateText(event.target.value, maxLength) }),
    autoComplete: 'off',
  });

  return (
    <form id={formId} onSubmit={submit} className="grid gap-3 pt-1">
      <Field
        ref={nameRef}
        required
        label={translateSalesText(locale, 'sales.customerPicker.field.name')}
        enterKeyHint="next"
        {...textField('name', customerTextLimits.name)}
      />
      <Field
        type="tel"
        label={translateSalesText(locale, 'sales.customerPicker.field.phone')}
        {...textField('phone', customerTextLimits.phone)}
      />
      <Field
        label={translateSalesText(locale, 'sales.customerPicker.field.shop')}
        {...textField('shopName', customerTextLimits.shopName)}
      />
      {PhotoField && (
        <PhotoField
          photo={createForm.photo}
          disabled={isSaving}
          onChange={(photo) => onCreateFormChange({ ...createForm, photo })}
        />
      )}
      <Button look="ghost" disabled={isSaving} onClick={onCancelCreate} className="justify-self-start">
        {translateSalesText(locale, 'sales.customerPicker.action.back')}
      </Button>
    </form>
  );
}
