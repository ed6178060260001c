// A short fact that can't be pressed: a count, a state, a debt.
import type { ComponentProps, ReactNode } from 'react';
import { classNames } from './styles';

const tones = {
  neutral: 'bg-sunken text-ink-muted',
  debt: 'bg-mark text-on-mark',
  danger: 'bg-danger-tint text-danger',
  success: 'bg-success-tint text-success',
  warning: 'bg-warning-tint text-warning',
  info: 'bg-info-tint text-info',
  action: 'bg-action-tint text-action-ink',
};

export interface BadgeProps extends ComponentProps<'span'> {
  tone?: keyof typeof tones;
  small?: boolean;
  icon?: ReactNode;
}

export function Badge({ tone = 'neutral', small = false, icon, className, children, ...span }: BadgeProps) {
  return (
    <span
      {...span}
      className={classNames(
        'inline-flex max-w-full items-center gap-1 rounded-badge font-medium',
        small ? 'min-h-4.5 px-[5px] py-px text-micro' : 'min-h-5.5 px-1.5 py-px text-small',
        tones[tone],
        className,
      )}
    >
      {icon}
      {children}
    </span>
  );
}
