import { type FormEvent, useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import type { StaffStoreSummary } from '../../domain/records/staff';
import { ColorDot } from '../../ui/ColorDot';
import { Field } from '../../ui/Field';
import { FormSheet } from '../../ui/FormSheet';
import { fieldLabelStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import type { StaffActions } from './use-staff-actions';

const storeColorPresets = [
  '#1E7FE5',
  '#0F9D58',
  '#D97706',
  '#DC2626',
  '#7C3AED',
  '#0891B2',
  '#DB2777',
  '#4B5563',
];

interface StoreEditSheetProps {
  store: StaffStoreSummary;
  actions: StaffActions;
  onClose: () => void;
}

export function StoreEditSheet({ store, actions, onClose }: StoreEditSheetProps) {
  const t = useText(translateBusinessUsersText);
  const [name, setName] = useState(store.name);
  const [colorText, setColorText] = useState(store.color ?? '');
  const color = colorText.trim();
  const isSaving = actions.busyAction === 'store';
  const canSubmit = name.trim() !== '';

  async function submit(event?: FormEvent) {
    event?.preventDefault();
    if (canSubmit && (await actions.updateStore(store, name.trim(), color || null))) onClose();
  }

  return (
    <FormSheet
      compact
      title={t('mobileBusinessUsers.stores.sheetTitle')}
      submit={{ isPending: isSaving, errorText: actions.errorText, submit }}
      submitLabel={t('mobileBusinessUsers.stores.save')}
      isDisabled={!canSubmit}
      onClose={onClose}
    >
      <Field
        required
        label={t('mobileBusinessUsers.stores.name')}
        aria-label={t('mobileBusinessUsers.stores.nameAria', { name: store.name })}
        maxLength={textLengthLimits.short}
        value={name}
        disabled={isSaving}
        onText={setName}
      />
      <div className="grid gap-2">
        <span className={fieldLabelStyle}>{t('mobileBusinessUsers.stores.colorLabel')}</span>
        <fieldset
          aria-label={t('mobileBusinessUsers.stores.presetColorsAria')}
          className="-mx-3 flex flex-wrap justify-between"
        >
          {storeColorPresets.map((preset) => (
            <button
              key={preset}
              type="button"
              aria-label={t('mobileBusinessUsers.stores.colorOptionAria', { color: preset })}
              aria-pressed={preset.toLowerCase() === color.toLowerCase()}
              disabled={isSaving}
              className="group flex size-11 items-center justify-center rounded-full"
              onClick={() => setColorText(preset)}
            >
              <span className="rounded-full border-2 border-transparent p-0.5 group-aria-pressed:border-ink">
                <ColorDot color={preset} className="size-7!" />
              </span>
            </button>
          ))}
        </fieldset>
        <Field
          label={t('mobileBusinessUsers.stores.colorLabel')}
          labelAt="hidden"
          aria-label={t('mobileBusinessUsers.stores.colorAria', { name: store.name })}
          placeholder={t('mobileBusinessUsers.stores.colorPlaceholder')}
          icon={<ColorDot color={color || 'var(--color-line)'} className="size-5!" />}
          maxLength={textLengthLimits.numeric}
          hasCounter={false}
          value={colorText}
          disabled={isSaving}
          onText={setColorText}
        />
      </div>
      <p className="text-small text-pretty text-ink-muted">{t('mobileBusinessUsers.stores.operatorNote')}</p>
    </FormSheet>
  );
}
