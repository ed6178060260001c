import { type SubmitEvent, useId, useState } from 'react';
import {
  type AuthTextKey,
  authErrorText,
  isCurrentPasswordRefused,
  lastSpaceNote,
  translateAuthText,
} from '../../session/account/auth-texts';
import { newPasswordMinLength, PasswordField } from '../../session/account/PasswordField';
import type { AuthFailureKind } from '../../sync/server/account-failures';
import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { hasUnsavedForms } from '../../ui/use-unsaved-form';
import { productWordmark } from '../boot/boot-texts';
import { loadOpenCarts } from '../sign-out/open-carts';
import { SignOutSheet } from '../sign-out/SignOutSheets';
import { AccountPatch } from './AccountPatch';
import { focusSubmitButton, useAccountAction } from './use-account-action';

export interface PasswordChangeRequest {
  currentPassword: string;
  newPassword: string;
}

export interface PasswordChangeScreenProps {
  email: string | null;
  isSubmitting: boolean;
  authFailure: AuthFailureKind | null;
  errorMessage: string | null;
  onSubmit: (request: PasswordChangeRequest) => Promise<void>;
  onLogout: () => Promise<void>;
}

export function PasswordChangeScreen({
  email,
  isSubmitting,
  authFailure,
  errorMessage,
  onSubmit,
  onLogout,
}: PasswordChangeScreenProps) {
  const { locale } = useLocale();
  const text = (key: AuthTextKey) => translateAuthText(locale, key);
  const [currentPassword, setCurrentPassword] = useState('');
  const [newPassword, setNewPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [isAskingToLeave, setAskingToLeave] = useState(false);
  const { running, run } = useAccountAction<'submit' | 'logout'>();
  const errorId = useId();
  const mismatchId = useId();

  const error = authErrorText(locale, authFailure, errorMessage);
  const isCurrentWrong = isCurrentPasswordRefused(authFailure);
  const isMismatch = confirmation !== '' && confirmation !== newPassword;
  // What the placeholder said is gone with the first letter typed.
  const isTooShort = newPassword !== '' && newPassword.length < newPasswordMinLength;
  const isBusy = isSubmitting || running !== null;
  const canSubmit =
    !isBusy &&
    currentPassword.trim() !== '' &&
    newPassword.length >= newPasswordMinLength &&
    confirmation === newPassword;

  function submit(event: SubmitEvent) {
    event.preventDefault();
    if (!canSubmit) return;
    focusSubmitButton(event);
    run('submit', () => onSubmit({ currentPassword, newPassword }));
  }

  /** The owner may have reset his password in the middle of his work. */
  async function leave() {
    if (hasUnsavedForms() || (await loadOpenCarts()).length > 0) setAskingToLeave(true);
    else await onLogout();
  }

  async function leaveUnfinishedWork() {
    await run('logout', onLogout);
    setAskingToLeave(false);
  }

  return (
    <main className="flex min-h-dvh flex-col bg-surface">
      <AccountPatch>
        <p className="font-semibold text-small uppercase">{productWordmark}</p>
      </AccountPatch>

      <form
        noValidate
        onSubmit={submit}
        className="mx-auto flex w-full max-w-md flex-1 flex-col gap-3 p-6 pb-[calc(20px+env(safe-area-inset-bottom))]"
      >
        <div className="grid gap-1">
          <h1 className="text-balance text-title">{text('auth.passwordChange.title')}</h1>
          <p className="text-ink-muted">{text('auth.passwordChange.description')}</p>
        </div>
        <p className="font-medium [overflow-wrap:anywhere]">
          {email
            ? translateAuthText(locale, 'auth.passwordChange.account', { email })
            : text('auth.passwordChange.accountFallback')}
        </p>
        <PasswordField
          label={text('auth.passwordChange.currentLabel')}
          autoComplete="current-password"
          placeholder={text('auth.passwordChange.currentPlaceholder')}
          aria-invalid={isCurrentWrong || undefined}
          aria-describedby={isCurrentWrong ? errorId : undefined}
          disabled={isBusy}
          value={currentPassword}
          onTyped={setCurrentPassword}
        />
        <PasswordField
          label={text('auth.passwordChange.newLabel')}
          autoComplete="new-password"
          minLength={newPasswordMinLength}
          placeholder={text('auth.passwordChange.newPlaceholder')}
          note={isTooShort ? text('auth.passwordChange.newPlaceholder') : lastSpaceNote(locale, newPassword)}
          disabled={isBusy}
          value={newPassword}
          onTyped={setNewPassword}
        />
        <PasswordField
          label={text('auth.passwordChange.confirmLabel')}
          autoComplete="new-password"
          minLength={newPasswordMinLength}
          placeholder={text('auth.passwordChange.confirmPlaceholder')}
          aria-invalid={isMismatch || undefined}
          aria-describedby={isMismatch ? mismatchId : undefined}
          disabled={isBusy}
          value={confirmation}
          onTyped={setConfirmation}
        />
        {isMismatch && <Alert id={mismatchId}>{text('auth.passwordChange.mismatch')}</Alert>}
        {error !== null && <Alert id={errorId}>{error}</Alert>}
        <div className="mt-auto grid gap-2 pt-2">
          <Button
            type="submit"
            disabled={!canSubmit && running !== 'submit'}
            busy={running === 'submit'}
            busyLabel={text('auth.passwordChange.submitting')}
          >
            {text('auth.passwordChange.submit')}
          </Button>
          <Button
            look="ghost"
            disabled={isBusy && running !== 'logout'}
            busy={running === 'logout'}
            busyLabel={text('auth.passwordChange.loggingOut')}
            onClick={() => run('logout', leave)}
          >
            {text('auth.passwordChange.logout')}
          </Button>
        </div>
      </form>
      {isAskingToLeave && (
        <SignOutSheet
          isDemo={false}
          state={{
            isSigningOut: running === 'logout',
            stay: () => setAskingToLeave(false),
            signOut: leaveUnfinishedWork,
          }}
        />
      )}
    </main>
  );
}
