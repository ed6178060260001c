// A line of text whose place and placeholder say what belongs in it; its name is for screen readers.

import { type ComponentProps, useEffect, useRef } from 'react';
import { truncateText } from '../store/field-guards';
import { focusWithoutScroll } from '../ui/focus';
import { classNames, fieldInputStyle } from '../ui/styles';
import { TextLimitHint } from '../ui/TextLimitHint';

interface PlainFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'ref'> {
  value: string;
  maxLength: number;
  hasCounter?: boolean;
  focusOnOpen?: boolean;
  onChange: (value: string) => void;
}

export function PlainField({
  value,
  maxLength,
  hasCounter = true,
  focusOnOpen = false,
  onChange,
  className,
  ...input
}: PlainFieldProps) {
  const inputRef = useRef<HTMLInputElement>(null);
  useEffect(() => {
    if (focusOnOpen && inputRef.current) focusWithoutScroll(inputRef.current);
  }, [focusOnOpen]);
  return (
    <div>
      <input
        autoComplete="off"
        {...input}
        ref={inputRef}
        value={value}
        maxLength={maxLength}
        onChange={(event) => onChange(truncateText(event.target.value, maxLength))}
        className={classNames(fieldInputStyle, className)}
      />
      {hasCounter && <TextLimitHint value={value} maxLength={maxLength} />}
    </div>
  );
}
