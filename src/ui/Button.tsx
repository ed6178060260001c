// The buttons with words. A view has at most one primary; a busy button keeps its place and colour and ignores taps.
import type { ComponentProps, MouseEvent, ReactNode } from 'react';
import { Spinner } from './Spinner';
import {
  classNames,
  dangerButtonStyle,
  ghostButtonStyle,
  primaryButtonStyle,
  secondaryButtonStyle,
  textButtonStyle,
} from './styles';

const looks = {
  primary: primaryButtonStyle,
  secondary: secondaryButtonStyle,
  danger: dangerButtonStyle,
  ghost: ghostButtonStyle,
  text: textButtonStyle,
};

export interface ButtonProps extends ComponentProps<'button'> {
  look?: keyof typeof looks;
  /** 44 px high instead of 48, for buttons inside bands, rows and message boxes. */
  compact?: boolean;
  /**
   * Its words are red, for what takes something away. The filled red one belongs to the sheet that asks once more.
   */
  isDanger?: boolean;
  icon?: ReactNode;
  busy?: boolean;
  /** What the button says while it is busy («Сохраняем…»); its own words when left out. */
  busyLabel?: ReactNode;
}

export function Button({
  look = 'primary',
  compact = false,
  isDanger = false,
  icon,
  busy = false,
  busyLabel,
  className,
  children,
  onClick,
  type = 'button',
  ...button
}: ButtonProps) {
  function press(event: MouseEvent<HTMLButtonElement>) {
    if (busy) event.preventDefault();
    else onClick?.(event);
  }
  return (
    <button
      {...button}
      type={type}
      aria-busy={busy || undefined}
      className={classNames(
        looks[look],
        compact && '[--button-height:2.75rem]',
        isDanger && 'not-disabled:text-danger',
        className,
      )}
      onClick={press}
    >
      {busy ? (
        // The usual words stay in the layout, unseen, so that the button does not shrink under the thumb.
        <span className="grid justify-items-center *:[grid-area:1/1]">
          <span className="invisible inline-flex items-center gap-2" aria-hidden="true">
            {icon}
            {children}
          </span>
          <span className="inline-flex items-center gap-2">
            <Spinner />
            {busyLabel ?? children}
          </span>
        </span>
      ) : (
        <>
          {icon}
          {children}
        </>
      )}
    </button>
  );
}
