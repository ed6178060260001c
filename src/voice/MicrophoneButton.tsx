import { Mic } from 'lucide-react';
import { classNames } from '../ui/styles';

export interface MicrophoneButtonProps {
  size?: 'regular' | 'large';
  active?: boolean;
  busy?: boolean;
  danger?: boolean;
  disabled?: boolean;
  ariaLabel: string;
  onClick: () => void;
}

/** Filled while it listens, with a ring that breathes: slowly, or quickly while something is being worked out. */
export function MicrophoneButton({
  size = 'regular',
  active = false,
  busy = false,
  danger = false,
  disabled = false,
  ariaLabel,
  onClick,
}: MicrophoneButtonProps) {
  return (
    <button
      type="button"
      aria-label={ariaLabel}
      aria-busy={busy || undefined}
      disabled={disabled}
      onClick={onClick}
      className={classNames(
        'relative inline-flex shrink-0 items-center justify-center rounded-full border-[1.5px]',
        'transition-[scale,color,background-color] active:not-disabled:scale-[0.97]',
        size === 'large' ? 'size-16' : 'size-13',
        disabled && 'border-disabled bg-disabled text-on-disabled',
        !disabled && danger && 'border-transparent bg-danger-fill text-on-danger',
        !disabled && !danger && active && 'border-transparent bg-action text-on-action',
        !disabled && !danger && !active && 'border-line-strong bg-surface text-ink',
      )}
    >
      {active && (
        <span
          aria-hidden="true"
          className={classNames(
            'absolute inset-[-7.5px] rounded-full border-6 border-ring motion-reduce:animate-none',
            busy
              ? 'animate-[fade-in_500ms_ease-in-out_infinite_alternate]'
              : 'animate-[fade-in_1400ms_ease-in-out_infinite_alternate]',
          )}
        />
      )}
      <Mic aria-hidden="true" className={size === 'large' ? 'size-8' : 'size-6'} />
    </button>
  );
}
