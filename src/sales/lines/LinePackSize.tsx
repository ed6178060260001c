// How many pieces a pack holds, or the place to say so.

import { type FormEvent, useState } from 'react';
import { Button } from '../../ui/Button';
import { triggerErrorHaptic } from '../../ui/haptics';
import { NumberField } from '../../ui/NumberField';
import { useFocusOnOpen } from '../../ui/use-focus-on-open';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';
import { parsePackSizeInput } from '../view-model/labels';

export interface LinePackSizeProps {
  piecesPerPack: number | null;
  canManageProducts: boolean;
  onSave: (piecesPerPack: number) => Promise<void>;
}

export function LinePackSize({ piecesPerPack, canManageProducts, onSave }: LinePackSizeProps) {
  const t = useText(translateSalesText);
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
      className="tap-44 ml-auto flex flex-[1_1_8rem] flex-wrap items-center justify-end gap-x-1 text-right text-small text-ink-muted"
    >
      {t('sales.new.line.pack.missing')}
      <span aria-hidden="true">·</span>
      <span className="font-medium text-action-ink">{t('sales.new.line.pack.action.specify')}</span>
    </button>
  );
}

type PackErrorKind = 'invalidQuantity' | 'packSaveFailed';

function PackSizeForm({ onSave }: Pick<LinePackSizeProps, 'onSave'>) {
  const t = useText(translateSalesText);
  const [text, setText] = useState('');
  const [errorKind, setErrorKind] = useState<PackErrorKind | null>(null);
  const saving = useSingleRun();
  const fieldRef = useFocusOnOpen();

  function showError(kind: PackErrorKind) {
    setErrorKind(kind);
    void triggerErrorHaptic();
    fieldRef.current?.focus();
  }

  async function save() {
    const piecesPerPack = parsePackSizeInput(text);
    if (piecesPerPack === null) return showError('invalidQuantity');
    setErrorKind(null);
    await onSave(piecesPerPack).catch(() => showError('packSaveFailed'));
  }

  function submit(event: FormEvent) {
    event.preventDefault();
    void saving.run(save);
  }

  return (
    <form noValidate onSubmit={submit} className="basis-full">
      <span className="text-small text-ink-muted">{t('sales.new.line.pack.missing')}</span>
      <div className="mt-1 flex items-start gap-2">
        <NumberField
          ref={fieldRef}
          kind="positiveWhole"
          name="piecesPerPack"
          label={t('sales.new.line.pack.inputLabel')}
          labelAt="hidden"
          className="flex-1"
          placeholder="12"
          error={errorKind && t(`sales.variantPicker.packEntry.error.${errorKind}`)}
          value={text}
          onText={(typed) => {
            setText(typed);
            setErrorKind(null);
          }}
        />
        <Button type="submit" look="secondary" busy={saving.isRunning}>
          {t('sales.new.line.pack.action.save')}
        </Button>
      </div>
    </form>
  );
}
