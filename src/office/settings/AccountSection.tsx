/*
 * Shows who is signed in and offers the password change and the logout. The session context
 * decides between a real user and the fixed demo texts, and the current capabilities decide
 * whether the password row appears. That row opens ChangePasswordSheet, which reports back through
 * onClose and onChanged, while logout is handed over to the session shell. Apart from whether the
 * sheet is open, the section keeps no state of its own.
 */
import { useState } from 'react';
import type { SessionUser } from '../../domain/records/session';
import { isLocalMode, isPhoneDemoEnabled } from '../../platform/run-mode';
import { useSyncContext } from '../../session/SyncProvider';
import { requestLogout } from '../../session/shell-requests';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { Avatar } from '../../ui/Avatar';
import { Band } from '../../ui/Band';
import { ButtonRow } from '../../ui/ListRow';
import { useToast } from '../../ui/toasts';
import { type Text, useText } from '../../ui/use-text';
import { ChangePasswordSheet } from './ChangePasswordSheet';
import { type SettingsTextKey, translateSettingsText } from './settings-texts';

export function AccountSection() {
  const t = useText(translateSettingsText);
  const toast = useToast();
  // Ownership is read from the current capabilities here, not passed down by SettingsPanel.
  const { isOwner } = useCurrentCapabilities();
  const { session, remoteEnabled } = useSyncContext();
  // The sheet is mounted only while this is true, so each opening starts with empty fields and no
  // password stays behind in its state after closing.
  const [isPasswordOpen, setPasswordOpen] = useState(false);
  // Without a remote side there is no user to describe, so fixed texts stand in. The title also
  // supplies the avatar's letter; it is spread into code points there, so that a leading emoji
  // isn't cut in half.
  const { title, caption } = remoteEnabled
    ? describeUser(session?.user, isOwner, t)
    : {
        title: t('mobileSettings.account.demoTitle'),
        caption: t('mobileSettings.account.demoCaption'),
      };
  // Changes only the wording of the logout row: both variants call the same requestLogout.
  const isDemo = !remoteEnabled && isPhoneDemoEnabled();

  return (
    <Band title={t('mobileSettings.account.title')}>
      <div className="flex items-center gap-3 px-4 pb-3">
        <Avatar className="bg-inverse! text-on-inverse!">{[...title][0]?.toLocaleUpperCase()}</Avatar>
        <div className="min-w-0 flex-1 wrap-anywhere">
          <div className="font-semibold">{title}</div>
          <div className="text-small text-ink-muted">{caption}</div>
        </div>
      </div>
      <div className="divide-y divide-line border-t border-line">
        {isOwner && (
          <AccountRow
            label={t('mobileSettings.password.changeAction')}
            hint={t(
              remoteEnabled ? 'mobileSettings.password.description' : 'mobileSettings.password.demoHint',
            )}
            disabled={!remoteEnabled}
            onClick={() => setPasswordOpen(true)}
          />
        )}
        {(session || remoteEnabled || isLocalMode()) && (
          <AccountRow
            isDanger
            label={t(isDemo ? 'mobileSettings.account.demoLogout' : 'mobileSettings.account.logout')}
            hint={t(isDemo ? 'mobileSettings.account.demoLogoutHint' : 'mobileSettings.account.logoutHint')}
            onClick={requestLogout}
          />
        )}
      </div>
      {isPasswordOpen && (
        <ChangePasswordSheet
          onClose={() => setPasswordOpen(false)}
          onChanged={() => {
            // Reached only after the change has succeeded; a failure stays inside the sheet and
            // leaves it open.
            setPasswordOpen(false);
            toast.success(t('mobileSettings.password.toastTitle'), {
              description: t('mobileSettings.password.toastDescription'),
            });
          }}
        />
      )}
    </Band>
  );
}

/**
 * Falls back to the role as the title when there is no user or the display name is empty. The
 * caption takes the email, else the username, and joins it to the role as "name · role"; with
 * neither, filter drops the gap and the role stands alone without a separator.
 */
function describeUser(user: SessionUser | undefined, isOwner: boolean, t: Text<SettingsTextKey>) {
  const role = t(isOwner ? 'mobileSettings.account.role.owner' : 'mobileSettings.account.role.seller');
  return {
    title: user?.businessDisplayName || role,
    caption: [user?.email || user?.username, role].filter(Boolean).join(' · '),
  };
}

interface AccountRowProps {
  label: string;
  hint: string;
  /**
   * Colours the label only; the row asks for no confirmation itself.
   */
  isDanger?: boolean;
  disabled?: boolean;
  onClick: () => void;
}

/**
 * A disabled row leaves out the muted colour of the hint, so the hint takes its colour from the
 * button like the label does. In the password row that hint explains why the row can't be pressed.
 */
function AccountRow({ label, hint, isDanger = false, disabled = false, onClick }: AccountRowProps) {
  return (
    <ButtonRow disabled={disabled} onClick={onClick}>
      <span className={isDanger ? 'block font-medium text-danger' : 'block font-medium'}>{label}</span>
      <span className={disabled ? 'block text-small' : 'block text-small text-ink-muted'}>{hint}</span>
    </ButtonRow>
  );
}
