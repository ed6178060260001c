import type { RefObject } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
import { ButtonRow } from '../../ui/ListRow';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

export interface SaleNoteEditorProps {
  isOpen: boolean;
  isSaving: boolean;
  value: string;
  hasSaveError: boolean;
  saveErrorMessage: string | null;
  inputRef: RefObject<HTMLInputElement | null>;
  summaryButtonRef: RefObject<HTMLButtonElement | null>;
  onDone: () => void;
  onChange: (text: string) => void;
  onBlur: () => void;
  onOpen: () => void;
}

export function SaleNoteEditor(props: SaleNoteEditorProps) {
  return props.isOpen ? <OpenNote {...props} /> : <ClosedNote {...props} />;
}

function ClosedNote({ value, summaryButtonRef, onOpen }: SaleNoteEditorProps) {
  const t = useText(translateSalesText);
  const note = value.trim();
  return (
    <ButtonRow
      ref={summaryButtonRef}
      aria-label={
        note === '' ? t('sales.new.note.action.add') : `${t('sales.new.note.action.edit')}: ${note}`
      }
      onClick={onOpen}
      className="items-center!"
    >
      <span className="flex items-baseline justify-between gap-3">
        <span className="text-ink-muted">{t('sales.new.note.label')}</span>
        <span className={classNames('min-w-0 truncate', note === '' && 'text-ink-muted')}>
          {note || t('sales.new.note.empty')}
        </span>
      </span>
    </ButtonRow>
  );
}

function OpenNote({
  isSaving,
  value,
  hasSaveError,
  saveErrorMessage,
  inputRef,
  onDone,
  onChange,
  onBlur,
}: SaleNoteEditorProps) {
  const t = useText(translateSalesText);
  const inputLabel = t('sales.new.note.inputLabel');
  return (
    <div className="px-4 pt-1 pb-3">
      <div className="flex items-center justify-between gap-3">
        <span className="text-ink-muted">{t('sales.new.note.label')}</span>
        <Button
          look="text"
          aria-busy={isSaving || undefined}
          // The field keeps the focus until the note is stored, so that the page does not jump under the tap.
          onMouseDown={(event) => event.preventDefault()}
          onClick={onDone}
        >
          {t(isSaving ? 'sales.new.note.action.saving' : 'sales.new.note.action.done')}
        </Button>
      </div>
      <Field
        ref={inputRef}
        label={inputLabel}
        labelAt="hidden"
        placeholder={inputLabel}
        autoComplete="off"
        enterKeyHint="done"
        maxLength={textLengthLimits.text}
        error={hasSaveError && saveErrorMessage}
        aria-invalid={hasSaveError || undefined}
        aria-busy={isSaving || undefined}
        value={value}
        onText={onChange}
        onBlur={onBlur}
        onKeyDown={(event) => {
          if (event.key === 'Enter' && !event.nativeEvent.isComposing) onDone();
        }}
      />
    </div>
  );
}
