import { useId } from 'react';
import { FieldFrame } from '../../ui/FieldFrame';
import { classNames, fieldInputStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { translatePurchaseLineText } from './purchase-line-texts';

interface CatalogLinkFieldProps {
  label: string;
  /** The chosen product. */
  text: string;
  placeholder: string;
  disabled: boolean;
  onPick: () => void;
}

/** Looks like a field, but opens the catalogue. */
export function CatalogLinkField({ label, text, placeholder, disabled, onPick }: CatalogLinkFieldProps) {
  const t = useText(translatePurchaseLineText);
  // Not the button's own: it goes by what stands in it.
  const id = useId();
  return (
    <FieldFrame id={id} label={label}>
      <button
        type="button"
        disabled={disabled}
        onClick={onPick}
        className={classNames(
          fieldInputStyle,
          'group flex! flex-wrap items-center justify-between gap-x-3 text-left',
        )}
      >
        <span
          className={classNames(
            'min-w-0 flex-[1_1_8rem] py-1 wrap-anywhere',
            !text && !disabled && 'text-ink-faint',
          )}
        >
          {text || placeholder}
        </span>
        <span className="ml-auto font-medium text-action-ink group-disabled:text-on-disabled">
          {t('mobilePurchaseDetail.edit.select')}
        </span>
      </button>
    </FieldFrame>
  );
}
