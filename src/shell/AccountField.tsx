import { type ComponentProps, type ReactNode, useId } from 'react';
import { classNames, fieldInputStyle, fieldLabelStyle } from '../ui/styles';

export interface AccountFieldProps extends ComponentProps<'input'> {
  label: string;
  icon: ReactNode;
  /** An IconButton inside the right end. */
  action?: ReactNode;
}

/**
 * A field for a login or a password. Unlike the fields of the forms it ends hard at its limit, without a
 * counter, and its error stands in a message box that several fields share.
 */
export function AccountField({ label, icon, action, ...input }: AccountFieldProps) {
  const id = useId();
  return (
    <div className="grid gap-1">
      <label htmlFor={id} className={fieldLabelStyle}>
        {label}
      </label>
      <div className="grid items-center *:[grid-area:1/1]">
        <input
          {...input}
          id={id}
          required
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          className={classNames(fieldInputStyle, 'pl-[calc(1.25rem+26px)]', action && 'pr-[50px]')}
        />
        <span className="pointer-events-none ml-[14px] size-5 text-ink-faint">{icon}</span>
        {action && <div className="mr-0.5 justify-self-end text-ink-faint">{action}</div>}
      </div>
    </div>
  );
}
