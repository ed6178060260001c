/*
 * Asks for the current password and a new one typed twice, then changes it through the session
 * context. The three fields share one form state and are drawn by one helper, field, which also
 * lets at most one of them be revealed at a time. Submitting is possible only once the inputs pass
 * the local checks. While the change runs, the fields and the closing of the sheet are locked;
 * afterwards either onChanged is called or the error appears in the footer with the typed values
 * kept.
 */
import { type FormEvent, useId, useState } from 'react';
import {
  authErrorText,
  isCurrentPasswordRefused,
  lastSpaceNote,
  translateAuthText,
} from '../../session/account/auth-texts';
import {
  newPasswordMinLength,
  PasswordField,
  type PasswordFieldProps,
} from '../../session/account/PasswordField';
import { useSyncContext } from '../../session/SyncProvider';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { translateSettingsText } from './settings-texts';

/**
 * These names key the form state and also tell which field is revealed.
 */
type PasswordFieldName = 'currentPassword' | 'newPassword' | 'confirmPassword';

const emptyPasswordChangeForm: Record<PasswordFieldName, string> = {
  currentPassword: '',
  newPassword: '',
  confirmPassword: '',
};

interface ChangePasswordSheetProps {
  onClose: () => void;
  onChanged: () => void;
}

export function ChangePasswordSheet({ onClose, onChanged }: ChangePasswordSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateSettingsText);
  const authText = useText(translateAuthText);
  // The submit button sits in the sheet's footer, outside the form element, and is tied to the
  // form by this id.
  const formId = useId();
  const hintId = useId();
  const { changePassword, authFailure, errorMessage } = useSyncContext();
  const [form, setForm] = useState(emptyPasswordChangeForm);
  // Holds one name rather than a flag for each field, so revealing one password hides the other.
  const [shownField, setShownField] = useState<PasswordFieldName | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const changing = useSingleRun();

  const { currentPassword, newPassword, confirmPassword } = form;
  // An empty confirmation doesn't count as a mismatch, so the warning waits until something is
  // typed there.
  const isMismatch = confirmPassword !== '' && confirmPassword !== newPassword;
  // The current password is trimmed only to test that it isn't blank; changePassword receives it
  // exactly as typed. The confirmation needs no length check because it must equal the new
  // password.
  const canSubmit =
    currentPassword.trim() !== '' &&
    newPassword.length >= newPasswordMinLength &&
    confirmPassword === newPassword;
  // The failure details live in the shared session context, so they are shown only after an
  // attempt from this sheet has failed.
  const error = hasFailed ? authErrorText(locale, authFailure, errorMessage) : null;

  function submit(event: FormEvent) {
    event.preventDefault();
    // Repeats the button's condition, so that a submit event arriving by another way can't send an
    // unfinished form.
    if (!canSubmit) return;
    void changing.run(async () => {
      // Clears the previous error, so it doesn't stand beside a new attempt still under way.
      setFailed(false);
      try {
        await changePassword(currentPassword, newPassword);
      } catch {
        // Returning here keeps onChanged for success alone. The rejection is swallowed because the
        // message comes from the context, not from the thrown value.
        return setFailed(true);
      }
      onChanged();
    });
  }

  // The extra props are spread first, so they can't replace the label, value, lock or reveal
  // control set below them.
  const field = (name: PasswordFieldName, label: string, more: Partial<PasswordFieldProps>) => (
    <PasswordField
      {...more}
      label={label}
      disabled={changing.isRunning}
      value={form[name]}
      onTyped={(password) => setForm((current) => ({ ...current, [name]: password }))}
      reveal={{
        isShown: shownField === name,
        label: t(
          shownField === name ? 'mobileSettings.password.hideField' : 'mobileSettings.password.showField',
          { field: label },
        ),
        // Pressing the revealed field's toggle hides it; pressing another field's moves the reveal
        // there.
        onToggle: () => setShownField(shownField === name ? null : name),
      }}
    />
  );

  return (
    <BottomSheet
      title={t('mobileSettings.password.title')}
      description={t('mobileSettings.password.sheetDescription')}
      descriptionMode="visible"
      closeDisabled={changing.isRunning}
      onClose={onClose}
      footer={
        <>
          {error && <Alert className="basis-full">{error}</Alert>}
          <Button
            type="submit"
            form={formId}
            disabled={!canSubmit}
            busy={changing.isRunning}
            busyLabel={authText('auth.passwordChange.submitting')}
          >
            {t('mobileSettings.password.submit')}
          </Button>
        </>
      }
    >
      <form id={formId} noValidate onSubmit={submit} className="grid gap-3 pt-1">
        {field('currentPassword', authText('auth.passwordChange.currentLabel'), {
          autoComplete: 'current-password',
          placeholder: t('mobileSettings.password.currentPlaceholder'),
          'aria-invalid': (hasFailed && isCurrentPasswordRefused(authFailure)) || undefined,
        })}
        <div>
          {field('newPassword', authText('auth.passwordChange.newLabel'), {
            autoComplete: 'new-password',
            minLength: newPasswordMinLength,
            placeholder: authText('auth.passwordChange.newPlaceholder'),
            note: lastSpaceNote(locale, newPassword),
            'aria-describedby': hintId,
          })}
          <p id={hintId} className="mt-1 text-small text-ink-muted">
            {t('mobileSettings.password.newHint')}
          </p>
        </div>
        {field('confirmPassword', authText('auth.passwordChange.confirmLabel'), {
          autoComplete: 'new-password',
          minLength: newPasswordMinLength,
          placeholder: t('mobileSettings.password.confirmPlaceholder'),
          'aria-invalid': isMismatch || undefined,
        })}
        {isMismatch && <Alert>{authText('auth.passwordChange.mismatch')}</Alert>}
      </form>
    </BottomSheet>
  );
}
