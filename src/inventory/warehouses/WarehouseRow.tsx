// One warehouse as its owner sees it: its name to type in, whether it is in use, its place in the list, the bin.
import { ArrowDown, Eye, EyeOff, Pencil } from 'lucide-react';
import { useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import type { StockLocation } from '../../domain/records/locations';
import { Alert } from '../../ui/Alert';
import { Chip } from '../../ui/Choice';
import { ConfirmSheet } from '../../ui/ConfirmSheet';
import { IconButton } from '../../ui/IconButton';
import { ArrowUpIcon, TrashIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { StepPill } from '../../ui/Stepper';
import { showWhole } from '../../ui/show-whole';
import { classNames } from '../../ui/styles';
import { TextLimitHint } from '../../ui/TextLimitHint';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { deleteLocation } from '../stock/delete-location';
import { updateLocation } from '../stock/location-mutators';
import { type StorageFailure, storageActionErrorState, useFailureText } from './storage-failure';
import type { DeletionRule } from './storage-rows';
import { translateStorageText } from './storage-texts';
import { type TypedName, useTypedName } from './use-typed-name';

export interface WarehouseRowProps {
  location: StockLocation;
  deletion: DeletionRule;
  canMoveUp: boolean;
  canMoveDown: boolean;
  onSwap: (direction: 'up' | 'down') => void;
}

export function WarehouseRow({ location, deletion, canMoveUp, canMoveDown, onSwap }: WarehouseRowProps) {
  const { locale } = useLocale();
  const t = useText(translateStorageText);
  const failureText = useFailureText();
  const { id, label, isActive } = location;
  const [failure, setFailure] = useState<StorageFailure | null>(null);
  const [isAskingToDelete, setAskingToDelete] = useState(false);
  const { isRunning, run } = useSingleRun();

  async function attempt(action: () => Promise<void>): Promise<boolean> {
    setFailure(null);
    try {
      await action();
      return true;
    } catch (error) {
      setFailure(storageActionErrorState(error, locale));
      return false;
    }
  }

  const changeOnce = (action: () => Promise<void>) =>
    run(async () => {
      await attempt(action);
    });

  // Begins with the very tap that leaves the field: neither that tap nor the next name may wait for it.
  const name = useTypedName(label, (next) => attempt(() => updateLocation(id, { label: next })));
  return (
    <fieldset aria-label={label} className="min-w-0 px-4 pt-1 pb-3">
      <WarehouseName name={name} label={label} isHidden={!isActive} onType={() => setFailure(null)} />
      <div className="flex flex-wrap items-center gap-2">
        <Chip
          chosen={isActive}
          disabled={isRunning}
          onClick={() => changeOnce(() => updateLocation(id, { isActive: !isActive }))}
          className={classNames('min-h-11! min-w-36 gap-2! px-3!', !isActive && 'text-ink-muted!')}
        >
          {isActive ? <Eye className="size-5" /> : <EyeOff className="size-5" />}
          {t(`mobileStorage.status.${isActive ? 'active' : 'hidden'}`)}
        </Chip>
        <StepPill
          decrease={{
            label: t('mobileStorage.action.moveUp'),
            text: <ArrowUpIcon className="size-5" />,
            disabled: isRunning || !canMoveUp,
            onClick: () => onSwap('up'),
          }}
          increase={{
            label: t('mobileStorage.action.moveDown'),
            text: <ArrowDown className="size-5" />,
            disabled: isRunning || !canMoveDown,
            onClick: () => onSwap('down'),
          }}
        />
        <IconButton
          label={t('mobileStorage.action.delete')}
          disabled={isRunning || !deletion.canDelete}
          onClick={() => setAskingToDelete(true)}
          className="-mr-3 ml-auto text-danger"
        >
          <TrashIcon className="size-5" />
        </IconButton>
      </div>
      <div className="relative mt-1 text-small text-ink-muted">
        {t(`mobileStorage.hint.delete.${deletion.reason}`)}
        {/* Covers the line instead of pushing the rows below, which may be tapped next. */}
        {name.isChanged && (
          <p className="absolute inset-x-0 top-0 min-h-full bg-surface text-micro">
            {t('mobileStorage.hint.saveRename')}
          </p>
        )}
      </div>
      {failure && (
        <Alert ref={showWhole} className="mt-2 scroll-mb-4">
          {failureText('mobileStorage.error.actionFailed', failure)}
        </Alert>
      )}
      {isAskingToDelete && (
        <ConfirmSheet
          title={label}
          description={t('mobileStorage.delete.confirm', { label })}
          confirmLabel={t('mobileStorage.action.delete')}
          isConfirming={isRunning}
          onCancel={() => setAskingToDelete(false)}
          onConfirm={async () => {
            await changeOnce(() => deleteLocation(id));
            setAskingToDelete(false);
          }}
        />
      )}
    </fieldset>
  );
}

interface WarehouseNameProps {
  name: TypedName;
  label: string;
  isHidden: boolean;
  onType: () => void;
}

/** Looks like a heading, and like a field while it is typed in. */
function WarehouseName({ name, label, isHidden, onType }: WarehouseNameProps) {
  const t = useText(translateStorageText);
  const [isFocused, setFocused] = useState(false);
  return (
    <label className="flex min-h-11 items-center gap-2">
      <textarea
        rows={1}
        aria-label={t('mobileStorage.location.nameAria', { label })}
        maxLength={textLengthLimits.short}
        value={name.text}
        onChange={(event) => {
          onType();
          name.type(event.target.value.replace(/\n/g, ' '));
        }}
        onFocus={() => setFocused(true)}
        onBlur={() => {
          setFocused(false);
          void name.save();
        }}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return;
          event.preventDefault();
          event.currentTarget.blur();
        }}
        className={classNames(
          'field-sizing-content min-w-0 resize-none rounded-field text-heading outline-none',
          'focus:bg-sunken focus:px-3 focus:py-2 focus:shadow-[inset_0_0_0_1.5px_var(--color-action)]',
          isHidden && 'text-ink-faint',
        )}
      />
      <Pencil className="size-4 shrink-0 text-ink-faint" />
      {isFocused && (
        <TextLimitHint
          value={name.text}
          maxLength={textLengthLimits.short}
          className="ml-auto shrink-0 text-micro"
        />
      )}
    </label>
  );
}
