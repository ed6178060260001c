// A button that is only an icon, in the colour of the text around it, with its name for those who can't see it.
import type { ComponentProps } from 'react';
import { classNames } from './styles';

export interface IconButtonProps extends Omit<ComponentProps<'button'>, 'aria-label'> {
  label: string;
}

export function IconButton({ label, className, type = 'button', ...button }: IconButtonProps) {
  return (
    <button
      {...button}
      type={type}
      aria-label={label}
      className={classNames(
        // Its own layer: where it is higher than its row, the next row must not take taps from it.
        'isolate inline-flex size-[clamp(44px,2.75rem,56px)] shrink-0 items-center justify-center rounded-full',
        'transition-[scale,color] active:not-disabled:scale-[0.97] disabled:text-on-disabled',
        className,
      )}
    />
  );
}
