// One pill for counting up and down with the value in its middle, on and on while a half is held, and one with two
// halves for changing a price.

import { Minus, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { classNames } from './styles';
import { useHeldButton } from './use-held-button';

interface Step {
  /** What the half does, for a screen reader. */
  label: string;
  onClick: () => void;
  disabled?: boolean;
}

const pillStyle = 'inline-flex min-h-11 max-w-full items-stretch rounded-full bg-sunken text-ink';

export interface StepperProps {
  decrease: Step;
  increase: Step;
  /** The value with its unit; may also be a button or a field. */
  children: ReactNode;
  disabled?: boolean;
  className?: string;
}

export function Stepper({ decrease, increase, children, disabled = false, className }: StepperProps) {
  return (
    <div className={classNames(pillStyle, className)}>
      <StepButton step={decrease} disabled={disabled} goesOnWhileHeld className="w-11">
        <Minus className="size-5" />
      </StepButton>
      <Divider />
      <div
        aria-live="polite"
        className="flex min-w-[60px] items-center justify-center px-2 text-center font-semibold"
      >
        {children}
      </div>
      <Divider />
      <StepButton step={increase} disabled={disabled} goesOnWhileHeld className="w-11">
        <Plus className="size-5" />
      </StepButton>
    </div>
  );
}

export interface StepPillProps {
  decrease: Step & { text: ReactNode };
  increase: Step & { text: ReactNode };
  disabled?: boolean;
  className?: string;
}

export function StepPill({ decrease, increase, disabled = false, className }: StepPillProps) {
  return (
    <div className={classNames(pillStyle, className)}>
      <StepButton step={decrease} disabled={disabled} className="min-w-[60px] px-2">
        {decrease.text}
      </StepButton>
      <Divider />
      <StepButton step={increase} disabled={disabled} className="min-w-[60px] px-2">
        {increase.text}
      </StepButton>
    </div>
  );
}

function Divider() {
  return <span aria-hidden="true" className="h-5 w-px shrink-0 self-center bg-line-strong/50" />;
}

interface StepButtonProps {
  step: Step;
  disabled: boolean;
  goesOnWhileHeld?: boolean;
  className: string;
  children: ReactNode;
}

function StepButton({ step, disabled, goesOnWhileHeld = false, className, children }: StepButtonProps) {
  const held = useHeldButton(step.onClick);
  return (
    <button
      type="button"
      aria-label={step.label}
      disabled={disabled || step.disabled}
      {...(goesOnWhileHeld ? held : { onClick: step.onClick })}
      className={classNames(
        'inline-flex min-w-[44px] items-center justify-center font-semibold select-none first:rounded-l-full last:rounded-r-full',
        'transition-colors active:not-disabled:bg-line disabled:text-on-disabled',
        className,
      )}
    >
      {children}
    </button>
  );
}
