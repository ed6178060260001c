import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { selectAll } from './focus';

type InputProps = ComponentProps<'input'>;

/** A minus that a button has set waits for its digits. */
const isNumber = ({ value }: HTMLInputElement) => /\d/.test(value);

/** What is typed takes the place of a number that was only proposed: «5» beside its «0» would be fifty. */
export function useProposedNumber({
  inputMode,
  value,
  onFocus,
  onBlur,
}: InputProps): Pick<InputProps, 'onFocus' | 'onInput' | 'onBlur'> {
  /** What he typed himself can be gone on with. */
  const typed = useRef<string | null>(null);
  const entered = useRef<HTMLInputElement | null>(null);
  // A new proposal makes the browser forget what was selected. Selecting also focuses, so a field that was left stays alone.
  // biome-ignore lint/correctness/useExhaustiveDependencies: goods that arrive change the proposal under the cursor
  useLayoutEffect(() => {
    const field = entered.current;
    if (field && field === document.activeElement && typed.current === null && isNumber(field))
      field.select();
  }, [value]);
  if (inputMode !== 'numeric' && inputMode !== 'decimal') return { onFocus, onBlur };
  return {
    onFocus(event) {
      if (event.target.value !== typed.current) {
        typed.current = null;
        entered.current = event.target;
        if (isNumber(event.target)) selectAll(event.target);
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
