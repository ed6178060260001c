// The phone's own list under the face of a chip, for what is chosen at a glance: an order, a kind of entry.
import type { ReactNode } from 'react';
import { ChevronDownIcon } from './icons';
import { chipStyle, classNames } from './styles';

export interface SelectChipProps<Value extends string> {
  /** What is being chosen; stands over the choice, in small words. */
  label: string;
  /** One line high, with the label for screen readers alone. */
  compact?: boolean;
  title?: string;
  options: readonly { value: Value; label: string }[];
  value: Value;
  onChange: (value: Value) => void;
  /** In place of the chosen label, where that is too long for a chip. */
  children?: ReactNode;
  className?: string;
}

export function SelectChip<Value extends string>({
  label,
  compact = false,
  title,
  options,
  value,
  onChange,
  children,
  className,
}: SelectChipProps<Value>) {
  return (
    <div
      className={classNames(
        chipStyle({}),
        'relative active:scale-[0.97]',
        compact ? 'min-h-11 gap-1 px-2' : 'min-h-12 gap-2 px-4 py-0.5',
        'has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-focus',
        className,
      )}
    >
      <span aria-hidden="true" className="min-w-0 flex-1">
        {!compact && <span className="block text-micro font-normal text-ink-muted">{label}</span>}
        <span className={compact ? undefined : 'block text-small'}>
          {children ?? <WidestLabel options={options} value={value} />}
        </span>
      </span>
      <ChevronDownIcon className="size-4" />
      <select
        aria-label={label}
        title={title}
        value={value}
        onChange={(event) => {
          const chosen = options.find((option) => option.value === event.target.value);
          if (chosen) onChange(chosen.value);
        }}
        className="absolute inset-0 cursor-pointer appearance-none text-body opacity-0"
      >
        {options.map((option) => (
          <option key={option.value} value={option.value}>
            {option.label}
          </option>
        ))}
      </select>
    </div>
  );
}

/** As wide as the longest choice, so that choosing moves nothing beside the chip. */
function WidestLabel({ options, value }: Pick<SelectChipProps<string>, 'options' | 'value'>) {
  return (
    <span className="grid">
      {options.map((option) => (
        <span
          key={option.value}
          className={classNames('[grid-area:1/1]', option.value !== value && 'invisible')}
        >
          {option.label}
        </span>
      ))}
    </span>
  );
}
