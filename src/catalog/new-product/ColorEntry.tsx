import { type KeyboardEvent, type ReactNode, useRef } from 'react';
import { productTextLimits } from '../../domain/records/limits';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
import { focusWithoutScroll } from '../../ui/focus';

interface ColorEntryProps {
  label: string;
  placeholder: string;
  addLabel: string;
  error?: ReactNode;
  value: string;
  onText: (color: string) => void;
  onAdd: () => void;
}

/** One colour after another: what is added appears under the field, which stays where it is. */
export function ColorEntry({ addLabel, onAdd, ...field }: ColorEntryProps) {
  const entryRef = useRef<HTMLDivElement>(null);
  const colorRef = useRef<HTMLInputElement>(null);

  function addColor() {
    onAdd();
    // The keyboard stays for the next colour.
    if (colorRef.current) focusWithoutScroll(colorRef.current);
  }

  function addOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    addColor();
    // The thumb is on the keyboard, which hides what comes under the field.
    entryRef.current?.scrollIntoView({ block: 'start' });
  }

  return (
    <div ref={entryRef} className="flex flex-wrap items-start gap-x-2">
      <Field
        {...field}
        ref={colorRef}
        name="pendingColor"
        className="flex-[1_1_8rem]"
        autoComplete="off"
        enterKeyHint="done"
        maxLength={productTextLimits.color}
        onKeyDown={addOnEnter}
      />
      <Button look="secondary" className="mt-6" onClick={addColor}>
        {addLabel}
      </Button>
    </div>
  );
}
