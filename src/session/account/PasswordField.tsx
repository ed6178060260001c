import { EyeIcon, EyeOffIcon, LockIcon } from 'lucide-react';
import { textLengthLimits } from '../../domain/records/limits';
import { IconButton } from '../../ui/IconButton';
import { AccountField } from './AccountField';

/** What the server takes as a password that somebody chose. */
export const newPasswordMinLength = 8;

export interface PasswordFieldProps
  extends Omit<Parameters<typeof AccountField>[0], 'icon' | 'onChange' | 'action' | 'type' | 'maxLength'> {
  /** With a button that shows what was typed. */
  reveal?: { isShown: boolean; label: string; onToggle: () => void };
  onTyped: (password: string) => void;
}

export function PasswordField({ reveal, onTyped, ...field }: PasswordFieldProps) {
  const Eye = reveal?.isShown ? EyeOffIcon : EyeIcon;
  return (
    <AccountField
      {...field}
      type={reveal?.isShown ? 'text' : 'password'}
      icon={<LockIcon className="size-5" />}
      maxLength={textLengthLimits.passwordCharacters}
      onChange={(event) => onTyped(event.target.value)}
      action={
        reveal && (
          <IconButton label={reveal.label} aria-pressed={reveal.isShown} onClick={reveal.onToggle}>
            <Eye className="size-5" />
          </IconButton>
        )
      }
    />
  );
}
