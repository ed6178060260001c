// How many pieces a pack holds, or the place to say so.
import { type FormEvent, useEffect, useId, useRef, useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import { Button } from '../../ui/Button';
import { FieldError } from '../../ui/Field';
import { triggerErrorHaptic } from '../../ui/haptics';
import { fieldInputStyle } from '../../ui/styles';
import { useSalesText } from '../screen/use-sales-text';
import { parsePackSizeInput } from '../view-model/labels';

export interface LinePackSizeProps {
  piecesPerPack: number | null;
  canManageProducts: boolean;
  onSave: (piecesPerPack: number) => Promise<void>;
}

export function LinePackSize({ piecesPerPack, canManageProducts, onSave }: LinePackSizeProps) {
  const t = useSalesText();
  const [isFormOpen, setFormOpen] = useState(false);
  const hintStyle = 'ml-auto flex-[1_1_8rem] text-right text-micro text-balance text-ink-muted';

  if (piecesPerPack !== null) {
    return <p className={hintStyle}>{t('sales.new.line.pack.detail', { count: piecesPerPack })}</p>;
  }
  if (!canManageProducts) return <p className={hintStyle}>{t('sales.new.line.pack.sellerHelp')}</p>;
  if (isFormOpen) return <PackSizeForm onSave={onSave} />;
  return (
    <button
      type="button"
      onClick={() => setFormOpen(true)}
      className="tap-44 ml-auto flex flex-wrap items-center justify-end gap-x-1 text-right text-small text-ink-muted"
    >
      {t('sales.new.line.pack.missing')}
      <span aria-hidden="true">·</span>
      <span className="font-medium text-action-ink">{t('sales.new.line.pack.action.specify')}</span>
    </button>
  );
}

type PackErrorKind = 'invalidQuantity' | 'packSaveFailed';

function PackSizeForm({ onSave }: Pick<LinePackSizeProps, 'onSave'>) {
  const t = useSalesText();
  const [text, setText] = useState('');
  const [errorKind, setErrorKind] = useState<PackErrorKind | null>(null);
  const [isSaving, setSaving] = useState(false);
  const fieldRef = useRef<HTMLInputElement>(null);
  const errorId = useId();

  useEffect(() => {
    fieldRef.current?.focus();
  }, []);

  function showError(kind: PackErrorKind) {
    setErrorKind(kind);
    void triggerErrorHaptic();
    fieldRef.current?.focus();
  }

  async function submit(event: FormEvent) {
    event.preventDefault();
    if (isSaving) return;
    const piecesPerPack = parsePackSizeInput(text);
    if (piecesPerPack === null) return showError('invalidQuantity');
    setErrorKind(null);
    setSaving(true);
    try {
      await onSave(piecesPerPack);
    } catch {
      showError('packSaveFailed');
    } finally {
      setSaving(false);
    }
  }

  return (
    <form noValidate onSubmit={submit} className="basis-full">
      <span className="text-small text-ink-muted">{t('sales.new.line.pack.missing')}</span>
      <div className="mt-1 flex items-center gap-2">
        <input
          ref={fieldRef}
          name="piecesPerPack"
          type="text"
          inputMode="numeric"
          autoComplete="off"
          enterKeyHint="done"
          maxLength={textLengthLimits.numeric}
          placeholder="12"
          aria-label={t('sales.new.line.pack.inputLabel')}
          aria-invalid={errorKind !== null || undefined}
          aria-describedby={errorId}
          value={text}
          onChange={(event) => {
            setText(event.target.value);
            setErrorKind(null);
          }}
          className={fieldInputStyle}
        />
        <Button type="submit" look="secondary" busy={isSaving}>
          {t('sales.new.line.pack.action.save')}
        </Button>
      </div>
      <FieldError id={errorId}>
        {errorKind && t(`sales.variantPicker.packEntry.error.${errorKind}`)}
      </FieldError>
    </form>
  );
}
