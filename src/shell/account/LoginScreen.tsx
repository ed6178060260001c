import { CloudCheckIcon, MailIcon, PlayCircleIcon } from 'lucide-react';
import { type SubmitEvent, useEffect, useId, useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import { AccountField } from '../../session/account/AccountField';
import { type AuthTextKey, authErrorText, translateAuthText } from '../../session/account/auth-texts';
import { PasswordField } from '../../session/account/PasswordField';
import type { AuthFailureKind } from '../../sync/server/account-failures';
import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { productWordmark } from '../boot/boot-texts';
import { preloadScreens } from '../navigation/screen-loading';
import { AccountPatch } from './AccountPatch';
import { HeldWorkNotice } from './HeldWorkNotice';
import { focusSubmitButton, useAccountAction } from './use-account-action';

export interface LoginCredentials {
  kind: 'password';
  email: string;
  password: string;
}

export interface LoginScreenProps {
  isSubmitting: boolean;
  authFailure: AuthFailureKind | null;
  errorMessage: string | null;
  onSubmit: (credentials: LoginCredentials) => Promise<void>;
  onStartDemo?: () => Promise<void>;
}

export function LoginScreen({
  isSubmitting,
  authFailure,
  errorMessage,
  onSubmit,
  onStartDemo,
}: LoginScreenProps) {
  const { locale } = useLocale();
  const text = (key: AuthTextKey) => translateAuthText(locale, key);
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [isPasswordShown, setPasswordShown] = useState(false);
  const { running, run } = useAccountAction<'login' | 'demo'>();
  const errorId = useId();
  useEffect(preloadScreens, []);

  const error = authErrorText(locale, authFailure, errorMessage);
  const isStartingDemo = running === 'demo';
  const isBusy = isSubmitting || running !== null;
  const isLoggingIn = isBusy && !isStartingDemo;
  const canSubmit = !isBusy && email.trim() !== '' && password.trim() !== '';
  const isRefused = authFailure === 'invalid-credentials' || authFailure === 'old-credentials';
  const fieldState = {
    disabled: isBusy,
    'aria-invalid': isRefused || undefined,
    'aria-describedby': error === null ? undefined : errorId,
  };

  function submit(event: SubmitEvent) {
    event.preventDefault();
    if (!canSubmit) return;
    focusSubmitButton(event);
    run('login', () => onSubmit({ kind: 'password', email, password }));
  }

  return (
    <main className="flex min-h-dvh flex-col bg-surface">
      <AccountPatch className="min-h-[clamp(168px,29dvh,248px)] pb-7">
        <div className="flex items-center gap-4">
          <img src="/app-mark.svg" alt="" className="size-18" />
          <div>
            <h1 className="text-figure lowercase">{productWordmark}</h1>
            <p>{text('auth.brandTagline')}</p>
          </div>
        </div>
      </AccountPatch>

      <div className="mx-auto flex w-full max-w-md flex-1 flex-col p-6 pb-[calc(20px+env(safe-area-inset-bottom))]">
        <h2 className="text-title">{text('auth.login.title')}</h2>
        <p className="text-ink-muted">{text('auth.login.description')}</p>

        <form
          noValidate
          onSubmit={submit}
          aria-describedby={fieldState['aria-describedby']}
          className="mt-4 grid gap-3"
        >
          {/* Not of the type "email": a browser strips the spaces from such a field's value. */}
          <AccountField
            {...fieldState}
            label={text('auth.login.mobileEmailLabel')}
            icon={<MailIcon className="size-5" />}
            inputMode="email"
            autoComplete="username"
            autoFocus
            placeholder="name@example.com"
            maxLength={textLengthLimits.email}
            value={email}
            onChange={(event) => setEmail(event.target.value)}
          />
          <PasswordField
            {...fieldState}
            label={text('auth.login.passwordLabel')}
            autoComplete="current-password"
            placeholder={text('auth.login.passwordPlaceholder')}
            value={password}
            onTyped={setPassword}
            reveal={{
              isShown: isPasswordShown,
              label: text(isPasswordShown ? 'auth.login.hidePassword' : 'auth.login.showPassword'),
              onToggle: () => setPasswordShown(!isPasswordShown),
            }}
          />
          {error !== null && <Alert id={errorId}>{error}</Alert>}
          <HeldWorkNotice />
          <Button
            type="submit"
            className="mt-2"
            disabled={!canSubmit && !isLoggingIn}
            busy={isLoggingIn}
            busyLabel={text('auth.login.submitting')}
          >
            {text('auth.login.submit')}
          </Button>
        </form>

        {onStartDemo && (
          <DemoBlock
            disabled={isBusy && !isStartingDemo}
            isStarting={isStartingDemo}
            onStart={() => {
              if (!isBusy) run('demo', onStartDemo);
            }}
          />
        )}

        <p className="mt-auto flex items-center justify-center gap-2 pt-6 text-ink-muted text-small">
          <CloudCheckIcon className="size-5" />
          {text('auth.login.offlineHint')}
        </p>
      </div>
    </main>
  );
}

interface DemoBlockProps {
  disabled: boolean;
  isStarting: boolean;
  onStart: () => void;
}

function DemoBlock({ disabled, isStarting, onStart }: DemoBlockProps) {
  const { locale } = useLocale();
  const hintId = useId();
  return (
    <>
      <div className="my-[14px] flex items-center gap-3 text-ink-muted text-small before:h-px before:flex-1 before:bg-line after:h-px after:flex-1 after:bg-line">
        {translateAuthText(locale, 'auth.login.demoDivider')}
      </div>
      <Button
        look="secondary"
        icon={<PlayCircleIcon className="size-5" />}
        aria-describedby={hintId}
        disabled={disabled}
        busy={isStarting}
        busyLabel={translateAuthText(locale, 'auth.login.demoStarting')}
        onClick={onStart}
      >
        {translateAuthText(locale, 'auth.login.demoAction')}
      </Button>
      <p id={hintId} className="mt-2 text-balance text-center text-ink-muted text-small">
        {translateAuthText(locale, 'auth.login.demoHint')}
      </p>
    </>
  );
}
