// Choosing one of a few: equal segments in a track, or chips. Underneath are radio buttons, so the arrow keys work.
import type { ComponentProps, ReactNode } from 'react';
import { useId } from 'react';
import { ChevronDownIcon, CloseIcon } from './icons';
import { chipStyle, classNames } from './styles';

export interface ChoiceOption<Value extends string> {
  value: Value;
  label: ReactNode;
  disabled?: boolean;
}

export interface ChoiceProps<Value extends string> {
  /** What is being chosen, for a screen reader. */
  label: string;
  options: readonly ChoiceOption<Value>[];
  value: Value | null;
  onChange: (value: Value) => void;
  look?: 'segments' | 'chips';
  /** Chips that stand on the page and not on a band. */
  onPage?: boolean;
  disabled?: boolean;
  className?: string;
}

const chosenStyle =
  'has-checked:border-action has-checked:bg-action-tint has-checked:text-action-ink has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-focus';

const optionStyle =
  'inline-flex min-h-11 items-center justify-center gap-2 rounded-full border-[1.5px] border-transparent px-[10.5px] py-0.5 text-center font-medium ' +
  'transition-[scale,color,background-color,border-color] active:not-has-disabled:scale-[0.97] has-disabled:cursor-not-allowed';

export function Choice<Value extends string>({
  label,
  options,
  value,
  onChange,
  look = 'segments',
  onPage = false,
  disabled = false,
  className,
}: ChoiceProps<Value>) {
  const name = useId();
  const isSegments = look === 'segments';
  return (
    <div
      role="radiogroup"
      aria-label={label}
      className={classNames(
        'flex flex-wrap',
        isSegments ? 'rounded-[1.375rem] bg-sunken' : 'gap-2',
        className,
      )}
    >
      {options.map((option) => (
        <label
          key={option.value}
          className={classNames(
            optionStyle,
            isSegments ? 'flex-[1_1_0] text-ink-muted has-disabled:text-on-disabled' : chipGround(onPage),
            chosenStyle,
          )}
        >
          <input
            type="radio"
            className="sr-only"
            name={name}
            checked={option.value === value}
            disabled={disabled || option.disabled}
            onChange={() => onChange(option.value)}
          />
          {option.label}
        </label>
      ))}
    </div>
  );
}

function chipGround(onPage: boolean): string {
  return classNames(
    onPage ? 'bg-surface' : 'bg-sunken',
    'text-ink has-disabled:bg-disabled has-disabled:text-on-disabled',
  );
}

export interface ChipProps extends ComponentProps<'button'> {
  /** Given for a chip that switches something on and off. */
  chosen?: boolean;
  /** Small words above the value («Сортировка:»). */
  caption?: ReactNode;
  /** Shows that a tap opens a list. */
  menu?: boolean;
  /** 36 px high for the eye, 44 for the thumb («+5 пач.»). */
  compact?: boolean;
  /** A tap takes the chip away; its `aria-label` says so. Compact as well. */
  removable?: boolean;
  onPage?: boolean;
}

/** A chip that does something by itself: opens a menu, switches a filter, adds a pack. */
export function Chip({
  chosen,
  caption,
  menu = false,
  removable = false,
  compact = removable,
  onPage = false,
  className,
  children,
  type = 'button',
  ...button
}: ChipProps) {
  const size = compact
    ? 'tap-44 min-h-9 px-[10.5px] text-small'
    : caption === undefined
      ? 'min-h-11 px-[10.5px] py-0.5'
      : 'min-h-12 px-4 py-0.5';
  return (
    <button
      {...button}
      type={type}
      aria-pressed={chosen}
      className={classNames(
        chipStyle({ chosen, onPage }),
        'gap-2 active:not-disabled:scale-[0.97] disabled:border-disabled disabled:bg-disabled disabled:text-on-disabled',
        size,
        removable && 'gap-1! pr-1.5!',
        className,
      )}
    >
      {caption === undefined ? (
        children
      ) : (
        <span className="min-w-0 flex-1 text-left">
          <span className="block text-micro font-normal text-ink-muted">{caption}</span>
          <span className="block text-small">{children}</span>
        </span>
      )}
      {menu && <ChevronDownIcon className="size-4" />}
      {removable && <CloseIcon className="size-4 text-ink-muted" />}
    </button>
  );
}
