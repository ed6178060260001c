import { type FormEvent, useId, useRef, useState } from 'react';
import { textLengthLimits } from '../../../domain/records/limits';
import { maxMapLevelSide } from '../../../domain/records/warehouse-map';
import { Alert } from '../../../ui/Alert';
import { BottomSheet } from '../../../ui/BottomSheet';
import { Columns } from '../../../ui/Columns';
import { Field } from '../../../ui/Field';
import { FormFooter } from '../../../ui/FormFooter';
import { useText } from '../../../ui/use-text';
import { newMapLevelSide } from '../map-level';
import { translateMapText } from '../map-texts';

export interface CreateMapLevelDialogProps {
  suggestedLabel: string;
  saving: boolean;
  /** Why it could not be saved. */
  error: string | null;
  onCancel: () => void;
  onCreate: (level: { label: string; rows: number; columns: number }) => void;
}

export function CreateMapLevelDialog({
  suggestedLabel,
  saving,
  error,
  onCancel,
  onCreate,
}: CreateMapLevelDialogProps) {
  const t = useText(translateMapText);
  const formId = useId();
  const nameRef = useRef<HTMLInputElement>(null);
  // Once it is saved, the next one would be suggested.
  const [typedLabel, setTypedLabel] = useState(suggestedLabel);
  const [rows, setRows] = useState(String(newMapLevelSide));
  const [columns, setColumns] = useState(String(newMapLevelSide));
  const label = typedLabel.trim();

  function submit(event: FormEvent) {
    event.preventDefault();
    if (label === '' || saving) return;
    onCreate({ label, rows: parseLevelDimension(rows), columns: parseLevelDimension(columns) });
  }

  const sizeField = { type: 'number', inputMode: 'numeric', min: 1, max: maxMapLevelSide } as const;
  return (
    <BottomSheet
      compact
      title={t('warehouseMap.createLevel.title')}
      description={t('warehouseMap.createLevel.description')}
      descriptionMode="visible"
      closeDisabled={saving}
      initialFocusRef={nameRef}
      onClose={onCancel}
      footer={
        <FormFooter
          form={formId}
          submitLabel={t('warehouseMap.createLevel.submit')}
          busyLabel={t('warehouseMap.createLevel.saving')}
          isBusy={saving}
          isDisabled={label === ''}
          onCancel={onCancel}
        />
      }
    >
      <form id={formId} noValidate onSubmit={submit} className="grid gap-3 pt-2">
        <Field
          ref={nameRef}
          label={t('warehouseMap.createLevel.name')}
          maxLength={textLengthLimits.short}
          value={typedLabel}
          disabled={saving}
          onText={setTypedLabel}
        />
        <Columns>
          <Field
            {...sizeField}
            label={t('warehouseMap.createLevel.rows')}
            value={rows}
            disabled={saving}
            onChange={(event) => setRows(event.target.value)}
          />
          <Field
            {...sizeField}
            label={t('warehouseMap.createLevel.columns')}
            value={columns}
            disabled={saving}
            onChange={(event) => setColumns(event.target.value)}
          />
        </Columns>
        {error && <Alert>{error}</Alert>}
      </form>
    </BottomSheet>
  );
}

/** Whatever was typed, a level gets a size that it can have. */
export function parseLevelDimension(text: string): number {
  const size = Number(text);
  return Number.isFinite(size) ? Math.min(Math.max(Math.trunc(size), 1), maxMapLevelSide) : 1;
}
