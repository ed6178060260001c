import { type ComponentProps, useRef } from 'react';
import { selectAll } from './focus';

type InputProps = ComponentProps<'input'>;

/** What is typed takes the place of a number that was only proposed: «5» beside its «0» would be fifty. */
export function useProposedNumber({
  inputMode,
  onFocus,
  onBlur,
}: InputProps): Pick<InputProps, 'onFocus' | 'onInput' | 'onBlur'> {
  /** What he typed himself can be gone on with. */
  const typed = useRef<string | null>(null);
  if (inputMode !== 'numeric' && inputMode !== 'decimal') return { onFocus, onBlur };
  return {
    onFocus(event) {
      if (event.target.value !== typed.current) {
        typed.current = null;
        selectAll(event.target);
      }
      onFocus?.(event);
    },
    onInput(event) {
      typed.current = event.currentTarget.value;
    },
    onBlur(event) {
      // Its owner may have put it in order.
      if (typed.current !== null) typed.current = event.target.value;
      onBlur?.(event);
    },
  };
}
