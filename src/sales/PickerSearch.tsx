// The search of a full-screen picker: it stays at the top while the list scrolls under it.
import type { ReactNode, RefObject } from 'react';
import { textLengthLimits } from '../domain/records/limits';
import type { UiLocale } from '../domain/text/translate';
import { useLocale } from '../ui/LocaleProvider';
import { SearchField, type SearchFieldProps } from '../ui/SearchField';

const clearLabels: Record<UiLocale, string> = { ru: 'Очистить поиск', 'uz-Latn': 'Qidiruvni tozalash' };

export interface PickerSearchProps
  extends Pick<SearchFieldProps, 'label' | 'placeholder' | 'value' | 'onChange' | 'disabled'> {
  inputRef?: RefObject<HTMLInputElement | null>;
  /** What must stay in sight under the field. */
  children?: ReactNode;
}

export function PickerSearch({ inputRef, children, ...field }: PickerSearchProps) {
  const { locale } = useLocale();
  return (
    <div
      ref={(wrapper) => {
        if (inputRef) inputRef.current = wrapper?.querySelector('input') ?? null;
      }}
      className="sticky top-0 z-10 -mx-4 border-b border-line bg-surface px-4 pt-1 pb-3 [&_input]:text-ellipsis"
    >
      <SearchField {...field} maxLength={textLengthLimits.searchQuery} clearLabel={clearLabels[locale]} />
      {children}
    </div>
  );
}
