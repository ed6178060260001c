// Looking something up: the field stands alone in its row and clears with one tap.
import type { ComponentProps, MouseEvent } from 'react';
import type { UiLocale } from '../domain/text/translate';
import { focusWithoutScroll } from './focus';
import { IconButton } from './IconButton';
import { CloseIcon, SearchIcon } from './icons';
import { useLocale } from './LocaleProvider';
import { classNames, fieldInputStyle } from './styles';

const clearLabels: Record<UiLocale, string> = { ru: 'Очистить поиск', 'uz-Latn': 'Qidiruvni tozalash' };

export interface SearchFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  /** What can be found, for a screen reader; the placeholder shows it to all others. */
  label: string;
  clearLabel?: string;
  value: string;
  onChange: (value: string) => void;
}

export function SearchField({ label, clearLabel, value, onChange, className, ...input }: SearchFieldProps) {
  const { locale } = useLocale();
  function clear(event: MouseEvent<HTMLButtonElement>) {
    onChange('');
    const field = event.currentTarget.parentElement?.querySelector('input');
    if (field) focusWithoutScroll(field);
  }
  return (
    <div className={classNames('relative', className)}>
      <SearchIcon className="pointer-events-none absolute inset-y-0 left-3.5 my-auto text-ink-faint" />
      <input
        placeholder={label}
        autoComplete="off"
        enterKeyHint="search"
        {...input}
        type="search"
        aria-label={label}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        className={classNames(
          fieldInputStyle,
          'appearance-none text-ellipsis pl-[calc(1.25rem+26px)] [&::-webkit-search-cancel-button]:hidden',
          value !== '' && 'pr-[48px]',
        )}
      />
      {value !== '' && (
        <IconButton
          label={clearLabel ?? clearLabels[locale]}
          onClick={clear}
          className="absolute inset-y-0 right-0.5 my-auto text-ink-faint"
        >
          <CloseIcon className="size-5" />
        </IconButton>
      )}
    </div>
  );
}
