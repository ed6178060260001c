import { formatMoneyAmount } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import { itemUnitForms } from '../../domain/text/unit-forms';
import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import { hasUnsavedForms } from '../../ui/use-unsaved-form';
import { logoutFailureText } from './logout-failure';
import { loadOpenCarts } from './open-carts';
import type { SignOutState } from './use-sign-out';

interface SignOutSheetProps {
  state: Pick<SignOutState, 'isSigningOut' | 'stay' | 'signOut'>;
  isDemo: boolean;
}

export function SignOutSheet({ state, isDemo }: SignOutSheetProps) {
  const text = useText(translateAppShellText);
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
        <>
          <UnfinishedWorkWarning />
          <p aria-live="polite">
            {text(isSigningOut ? 'appShell.logout.checking' : 'appShell.logout.unsynced')}
          </p>
        </>
      )}
    </BottomSheet>
  );
}

/** Unsent changes stop a sign-out, but a cart or a form goes with it: whoever fills one must know before. */
function UnfinishedWorkWarning() {
  const { locale } = useLocale();
  const text = useText(translateAppShellText);
  const carts = useLiveQuery(loadOpenCarts) ?? [];
  const hasForms = hasUnsavedForms();
  if (carts.length === 0 && !hasForms) return null;
  return (
    <Alert tone="warning" className="mb-3">
      {carts.length > 0 && (
        <p>{text(carts.length === 1 ? 'appShell.logout.openCart' : 'appShell.logout.openCarts')}</p>
      )}
      <ul className="text-body text-ink">
        {carts.map(({ id, customerName, itemCount, total }) => (
          <li key={id} className="flex flex-wrap items-baseline justify-between gap-x-3">
            <span>{customerName ?? formatCount(itemCount, locale, itemUnitForms)}</span>
            <Money className="ml-auto">{formatMoneyAmount(total, locale)}</Money>
          </li>
        ))}
      </ul>
      {hasForms && <p>{text('appShell.logout.unsavedForms')}</p>}
    </Alert>
  );
}

interface SignOutFailureSheetProps {
  state: SignOutState;
  /** Missing where there is no server to sync with. */
  onCheckSync?: () => void;
}

export function SignOutFailureSheet({ state, onCheckSync }: SignOutFailureSheetProps) {
  const { locale } = useLocale();
  const text = useText(translateAppShellText);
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
