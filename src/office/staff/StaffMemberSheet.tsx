import { type FormEvent, type ReactNode, useId, useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import type { StaffStoreSummary, StaffUser } from '../../domain/records/staff';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
import { FormFooter } from '../../ui/FormFooter';
import { useFocusOnOpen } from '../../ui/use-focus-on-open';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import { type MemberForm, MemberMenu } from './MemberMenu';
import { SellerCredentialsCard, SellerCredentialsFooter } from './SellerCredentialsCard';
import { SellerPasswordField } from './SellerPasswordField';
import { SellerStoreField } from './SellerStoreField';
import { generateSellerPassword, sellerPasswordMinLength } from './seller-password';
import { activeStoresOf, defaultSellerStoreChoice } from './staff-people';
import type { StaffActions } from './use-staff-actions';

interface StaffMemberSheetProps {
  user: StaffUser;
  stores: readonly StaffStoreSummary[];
  actions: StaffActions;
  onClose: () => void;
}

interface FormView {
  title: string;
  submitLabel: string;
  busyLabel: string;
  canSubmit: boolean;
  submit: () => Promise<boolean>;
  fields: ReactNode;
}

export function StaffMemberSheet({ user, stores, actions, onClose }: StaffMemberSheetProps) {
  const t = useText(translateBusinessUsersText);
  const formId = useId();
  const activeStores = activeStoresOf(stores);
  const [openForm, setOpenForm] = useState<MemberForm | null>(null);
  const [name, setName] = useState(user.displayName);
  const [password, setPassword] = useState('');
  const [storeId, setStoreId] = useState<string | null>(null);
  const [savedPassword, setSavedPassword] = useState<string | null>(null);
  const isBusy = actions.busyAction !== null;

  function open(form: MemberForm) {
    actions.clearError();
    setName(user.displayName);
    setPassword(generateSellerPassword());
    setStoreId(defaultSellerStoreChoice(user, activeStores));
    setOpenForm(form);
  }

  function backToMenu() {
    actions.clearError();
    setPassword('');
    setSavedPassword(null);
    setOpenForm(null);
  }

  const forms: Record<MemberForm, () => FormView> = {
    rename: () => ({
      title: t('mobileBusinessUsers.rename.title'),
      submitLabel: t('mobileBusinessUsers.rename.submit'),
      busyLabel: t('mobileBusinessUsers.rename.saving'),
      canSubmit: name.trim() !== '',
      submit: () => actions.rename(user, name.trim()),
      fields: <NameField value={name} disabled={isBusy} onChange={setName} />,
    }),
    'reset-password': () => ({
      title: t('mobileBusinessUsers.reset.sheetTitle', { name: user.displayName }),
      submitLabel: t('mobileBusinessUsers.reset.submit'),
      busyLabel: t('mobileBusinessUsers.reset.resetting'),
      canSubmit: password.length >= sellerPasswordMinLength,
      submit: async () => {
        if (await actions.resetPassword(user, password)) setSavedPassword(password);
        return false;
      },
      fields: (
        <>
          <p className="text-pretty text-ink-muted">{t('mobileBusinessUsers.reset.description')}</p>
          <SellerPasswordField
            label={t('mobileBusinessUsers.reset.password')}
            value={password}
            disabled={isBusy}
            onChange={setPassword}
          />
        </>
      ),
    }),
    reactivate: () => ({
      title: t('mobileBusinessUsers.reactivate.sheetTitle', { name: user.displayName }),
      submitLabel: t('mobileBusinessUsers.list.enable'),
      busyLabel: t('mobileBusinessUsers.list.enabling'),
      canSubmit: activeStores.some(({ id }) => id === storeId),
      submit: async () => storeId !== null && actions.reactivate(user, storeId),
      fields: (
        <>
          <div>
            <p className="font-semibold">{t('mobileBusinessUsers.reactivate.heading')}</p>
            <p className="text-pretty text-ink-muted">{t('mobileBusinessUsers.reactivate.description')}</p>
          </div>
          <SellerStoreField
            activeStores={activeStores}
            value={storeId}
            disabled={isBusy}
            onChange={setStoreId}
          />
        </>
      ),
    }),
  };
  const form = openForm && forms[openForm]();

  async function submit(event: FormEvent) {
    event.preventDefault();
    if (form?.canSubmit && (await form.submit())) backToMenu();
  }

  return (
    <BottomSheet
      compact
      title={form?.title ?? user.displayName}
      headerAction={
        form && (
          <Button look="text" disabled={isBusy} onClick={backToMenu}>
            {t('mobileBusinessUsers.member.back')}
          </Button>
        )
      }
      // A stray tap beside the sheet must not take away a password that is shown only once.
      closeDisabled={isBusy || savedPassword !== null}
      onClose={onClose}
      footer={
        savedPassword !== null ? (
          <SellerCredentialsFooter password={savedPassword} onDone={backToMenu} />
        ) : (
          form && (
            <>
              {actions.errorText && <Alert className="basis-full">{actions.errorText}</Alert>}
              <FormFooter
                form={formId}
                submitLabel={form.submitLabel}
                busyLabel={form.busyLabel}
                isBusy={isBusy}
                isDisabled={!form.canSubmit}
                onCancel={backToMenu}
              />
            </>
          )
        )
      }
    >
      {savedPassword !== null && (
        <SellerCredentialsCard
          heading={t('mobileBusinessUsers.credentials.savedHeading')}
          email={user.email}
          password={savedPassword}
          warning={
            !user.isActive &&
            t('mobileBusinessUsers.feedback.resetSuccessInactive', { name: user.displayName })
          }
        />
      )}
      {savedPassword === null && form && (
        <form id={formId} onSubmit={(event) => void submit(event)} className="grid gap-3 pt-1">
          {form.fields}
        </form>
      )}
      {!form && <MemberMenu user={user} activeStores={activeStores} actions={actions} onOpen={open} />}
    </BottomSheet>
  );
}

interface NameFieldProps {
  value: string;
  disabled: boolean;
  onChange: (name: string) => void;
}

function NameField({ value, disabled, onChange }: NameFieldProps) {
  const t = useText(translateBusinessUsersText);
  const fieldRef = useFocusOnOpen();
  return (
    <>
      <p className="text-pretty text-ink-muted">{t('mobileBusinessUsers.rename.description')}</p>
      <Field
        ref={fieldRef}
        required
        label={t('mobileBusinessUsers.rename.name')}
        maxLength={textLengthLimits.short}
        value={value}
        disabled={disabled}
        onText={onChange}
      />
    </>
  );
}
