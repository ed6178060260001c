/*
 * Presents a seller's login details for handing over, with a footer that copies the password and
 * finishes. The card and its footer are separate components because the bottom sheet takes its
 * footer as a prop of its own. The caller must give both the same password, or the copied text
 * would differ from the one on screen.
 */
import type { ReactNode } from 'react';
import { copyTextToClipboardChecked } from '../../platform/clipboard';
import { lastSpaceNote } from '../../session/account/auth-texts';
import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { showWhole } from '../../ui/show-whole';
import { useToast } from '../../ui/toasts';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';

interface SellerCredentialsCardProps {
  heading: string;
  /**
   * Without an email its row is left out entirely.
   */
  email: string | null;
  password: string;
  warning?: ReactNode;
}

/** The only place where the password ever stands: the server doesn't give it out again. */
export function SellerCredentialsCard({ heading, email, password, warning }: SellerCredentialsCardProps) {
  const { locale } = useLocale();
  const t = useText(translateBusinessUsersText);
  // Works on the password as it is, with no trimming. The markup below preserves blanks as well:
  // HTML would otherwise show two spaces in a row as one, and the seller would be told a wrong
  // password.
  const spaceNote = lastSpaceNote(locale, password);
  return (
    <div className="grid gap-3 pt-1">
      <p ref={showWhole} className="text-heading">
        {heading}
      </p>
      <dl className="grid gap-3">
        {email && (
          <div>
            <dt className="text-small text-ink-muted">{t('mobileBusinessUsers.member.loginEmail')}</dt>
            <dd className="font-semibold wrap-anywhere">{email}</dd>
          </div>
        )}
        <div>
          <dt className="text-small text-ink-muted">{t('mobileBusinessUsers.credentials.password')}</dt>
          <dd className="font-mono text-title wrap-anywhere whitespace-pre-wrap select-all">{password}</dd>
        </div>
      </dl>
      {spaceNote && <Alert tone="warning">{spaceNote}</Alert>}
      <p className="text-small text-pretty text-ink-muted">{t('mobileBusinessUsers.credentials.hint')}</p>
      {warning && <Alert tone="warning">{warning}</Alert>}
    </div>
  );
}

interface SellerCredentialsFooterProps {
  password: string;
  onDone: () => void;
}

export function SellerCredentialsFooter({ password, onDone }: SellerCredentialsFooterProps) {
  const t = useText(translateBusinessUsersText);
  const toast = useToast();

  // A failed copy is caught here and becomes an error toast, so the unawaited call from the button
  // leaves no unhandled rejection. The password can still be selected by hand on the card.
  async function copy() {
    try {
      await copyTextToClipboardChecked(password);
      toast.success(t('mobileBusinessUsers.feedback.passwordCopied'));
    } catch {
      toast.error(t('mobileBusinessUsers.feedback.copyError'));
    }
  }

  return (
    <>
      <Button look="secondary" className="basis-0" onClick={() => void copy()}>
        {t('mobileBusinessUsers.credentials.copy')}
      </Button>
      <Button className="basis-0" onClick={onDone}>
        {t('mobileBusinessUsers.credentials.done')}
      </Button>
    </>
  );
}
