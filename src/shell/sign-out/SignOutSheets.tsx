import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { useShellText } from '../use-shell-text';
import { logoutFailureText } from './logout-failure';
import type { SignOutState } from './use-sign-out';

export function SignOutSheet({ state, isDemo }: { state: SignOutState; isDemo: boolean }) {
  const text = useShellText();
  const { isSigningOut } = state;
  return (
    <BottomSheet
      compact
      title={text(isDemo ? 'appShell.logout.demoTitle' : 'appShell.logout.title')}
      description={text(isDemo ? 'appShell.logout.demoDescription' : 'appShell.logout.description')}
      descriptionMode="visible"
      closeDisabled={isSigningOut}
      onClose={state.stay}
      footer={
        <>
          <Button look="secondary" disabled={isSigningOut} onClick={state.stay}>
            {text('appShell.logout.stay')}
          </Button>
          <Button
            busy={isSigningOut}
            aria-disabled={isSigningOut || undefined}
            busyLabel={text('appShell.logout.loggingOut')}
            onClick={state.signOut}
          >
            {text(isDemo ? 'appShell.logout.demoConfirm' : 'appShell.logout.confirm')}
          </Button>
        </>
      }
    >
      {!isDemo && (
        <p aria-live="polite">
          {text(isSigningOut ? 'appShell.logout.checking' : 'appShell.logout.unsynced')}
        </p>
      )}
    </BottomSheet>
  );
}

interface SignOutFailureSheetProps {
  state: SignOutState;
  /** Missing where there is no server to sync with. */
  onCheckSync?: () => void;
}

export function SignOutFailureSheet({ state, onCheckSync }: SignOutFailureSheetProps) {
  const { locale } = useLocale();
  const text = useShellText();
  const { failure, isSigningOut } = state;
  return (
    <BottomSheet
      compact
      title={text('appShell.logout.errorTitle')}
      description={failure && logoutFailureText(failure, locale)}
      descriptionMode="visible"
      closeDisabled={isSigningOut}
      onClose={state.forgetFailure}
      footer={
        <>
          {onCheckSync && (
            <Button look="secondary" disabled={isSigningOut} onClick={onCheckSync}>
              {text('appShell.logout.checkSync')}
            </Button>
          )}
          <Button
            busy={isSigningOut}
            aria-disabled={isSigningOut || undefined}
            busyLabel={text('appShell.logout.retrying')}
            onClick={state.signOut}
          >
            {text('appShell.logout.retry')}
          </Button>
        </>
      }
    >
      <p>{text('appShell.logout.errorDetail')}</p>
    </BottomSheet>
  );
}
