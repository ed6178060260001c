// The search of a full-screen picker: it stays at the top while the list scrolls under it.
import type { ReactNode, RefObject } from 'react';
import { textLengthLimits } from '../domain/records/limits';
import { SearchField, type SearchFieldProps } from './SearchField';

export interface PickerSearchProps
  extends Pick<SearchFieldProps, 'label' | 'placeholder' | 'value' | 'onChange' | 'disabled'> {
  inputRef?: RefObject<HTMLInputElement | null>;
  /** What must stay in sight under the field. */
  children?: ReactNode;
}

export function PickerSearch({ inputRef, children, ...field }: PickerSearchProps) {
  return (
    <div className="sticky top-0 z-10 -mx-4 border-b border-line bg-surface px-4 pt-1 pb-3 [&_input]:text-ellipsis">
      <SearchField {...field} ref={inputRef} maxLength={textLengthLimits.searchQuery} />
      {children}
    </div>
  );
}
