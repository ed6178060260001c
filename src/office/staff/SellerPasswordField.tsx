/*
 * Lets the owner type a seller's password or fill in a generated one. Both ways end in the same
 * onChange, so the parent holds the value and a generated password replaces whatever was typed.
 */
import { textLengthLimits } from '../../domain/records/limits';
import { AccountField } from '../../session/account/AccountField';
import { lastSpaceNote } from '../../session/account/auth-texts';
import { Chip } from '../../ui/Choice';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import { generateSellerPassword, sellerPasswordMinLength } from './seller-password';

interface SellerPasswordFieldProps {
  label: string;
  value: string;
  disabled: boolean;
  onChange: (password: string) => void;
}

/** The owner reads the password out to the seller, so it is never masked. */
export function SellerPasswordField({ label, value, disabled, onChange }: SellerPasswordFieldProps) {
  const { locale } = useLocale();
  const t = useText(translateBusinessUsersText);
  // An empty field isn't called too short. From the first character up to one below the minimum,
  // the note asks for more length; at the minimum and above, and for an empty value, lastSpaceNote
  // decides what is shown.
  return (
    <div className="grid justify-items-start gap-2">
      <AccountField
        label={label}
        autoComplete="new-password"
        placeholder={t('mobileBusinessUsers.create.passwordPlaceholder')}
        note={
          value !== '' && value.length < sellerPasswordMinLength
            ? t('mobileBusinessUsers.create.passwordPlaceholder')
            : lastSpaceNote(locale, value)
        }
        minLength={sellerPasswordMinLength}
        maxLength={textLengthLimits.passwordCharacters}
        className="w-full"
        value={value}
        disabled={disabled}
        onText={onChange}
      />
      <Chip compact disabled={disabled} onClick={() => onChange(generateSellerPassword())}>
        {t('mobileBusinessUsers.create.generate')}
      </Chip>
    </div>
  );
}
