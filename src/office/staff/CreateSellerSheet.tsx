/*
 * Creates a seller account in a bottom sheet that has two states: the form, and then the card with
 * the new credentials. The fields keep their text in this component, and submitting sends it
 * through the shared staff actions. A seller coming back from there switches the sheet to the
 * card; until then the form stays, with any error above its button. While the request runs, the
 * fields are disabled and closing is blocked.
 */
import { type FormEvent, useId, useRef, useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import type { StaffStoreSummary } from '../../domain/records/staff';
import { AccountField } from '../../session/account/AccountField';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import { SellerCredentialsCard, SellerCredentialsFooter } from './SellerCredentialsCard';
import { SellerPasswordField } from './SellerPasswordField';
import { SellerStoreField } from './SellerStoreField';
import { type NewSeller, startSellerCreation } from './seller-creation';
import { sellerPasswordMinLength } from './seller-password';
import { defaultSellerStoreChoice } from './staff-people';
import type { StaffActions } from './use-staff-actions';

interface CreateSellerSheetProps {
  /** Undefined until they have been read. */
  activeStores: readonly StaffStoreSummary[] | undefined;
  /** Why they could not be read. */
  loadError: string | null;
  actions: StaffActions;
  onClose: () => void;
}

export function CreateSellerSheet({ activeStores, loadError, actions, onClose }: CreateSellerSheetProps) {
  const t = useText(translateBusinessUsersText);
  // The submit button sits in the sheet's footer, outside the form element, and reaches the form
  // through this id.
  const formId = useId();
  const nameRef = useRef<HTMLInputElement>(null);
  // The function is passed uncalled, so React runs it on mount and keeps the result. Every submit
  // from this sheet hands over that same value, including a second try after a failure.
  const [creation] = useState(startSellerCreation);
  const [name, setName] = useState('');
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  // Null means that the owner hasn't picked a store yet. The default is worked out on each render
  // instead of being stored, so it can appear once the stores arrive after the sheet has opened.
  const [chosenStoreId, setStoreId] = useState<string | null>(null);
  const [created, setCreated] = useState<NewSeller | null>(null);

  const storeId = chosenStoreId ?? defaultSellerStoreChoice(null, activeStores ?? []);
  // An action's error goes first. A loading error counts only while there is no store list at all;
  // with a list in hand the form can still be used.
  const errorText = actions.errorText ?? (activeStores ? null : loadError);
  const isCreating = actions.busyAction === 'create';
  // A name of blanks trims to nothing and blocks submitting, while blanks in the password count
  // towards its length. The store must still be in the active list, so a choice that has dropped
  // out of it disables the button, as does a list that hasn't been read.
  const canSubmit =
    name.trim() !== '' &&
    email.trim() !== '' &&
    password.length >= sellerPasswordMinLength &&
    activeStores?.some(({ id }) => id === storeId);

  async function submit(event: FormEvent) {
    event.preventDefault();
    // The null check also narrows storeId to a string for the call below, which canSubmit can't do
    // for the compiler.
    if (!canSubmit || storeId === null) return;
    // Name and email lose their outer blanks, but the password goes exactly as typed, because the
    // seller will have to enter the same characters.
    const seller = { displayName: name.trim(), email: email.trim(), password, storeId };
    // A null result leaves created empty, so the form remains with everything that was typed.
    setCreated(await actions.createSeller(creation, seller));
  }

  // The card reads from the created seller, not from the form fields. This return has to stay
  // below the hooks, which must run in the same order on every render.
  if (created) {
    return (
      <BottomSheet
        compact
        title={t('mobileBusinessUsers.create.sheetTitle')}
        // Only «Готово» closes it: the password is shown this once.
        closeDisabled
        onClose={onClose}
        footer={<SellerCredentialsFooter password={created.password} onDone={onClose} />}
      >
        <SellerCredentialsCard
          heading={t('mobileBusinessUsers.credentials.createdHeading', { name: created.displayName })}
          email={created.email}
          password={created.password}
        />
      </BottomSheet>
    );
  }
  return (
    <BottomSheet
      compact
      title={t('mobileBusinessUsers.create.sheetTitle')}
      description={t('mobileBusinessUsers.create.description')}
      descriptionMode="visible"
      closeDisabled={isCreating}
      initialFocusRef={nameRef}
      onClose={onClose}
      footer={
        <>
          {errorText && <Alert className="basis-full">{errorText}</Alert>}
          <Button
            type="submit"
            form={formId}
            disabled={!canSubmit}
            busy={isCreating}
            busyLabel={t('mobileBusinessUsers.create.creating')}
          >
            {t('mobileBusinessUsers.create.submit')}
          </Button>
        </>
      }
    >
      <form id={formId} onSubmit={(event) => void submit(event)} className="grid gap-3 pt-1">
        <Field
          ref={nameRef}
          required
          label={t('mobileBusinessUsers.create.name')}
          autoComplete="name"
          placeholder={t('mobileBusinessUsers.create.namePlaceholder')}
          maxLength={textLengthLimits.short}
          value={name}
          disabled={isCreating}
          onText={setName}
        />
        <AccountField
          type="email"
          inputMode="email"
          label={t('mobileBusinessUsers.create.email')}
          placeholder={t('mobileBusinessUsers.create.emailPlaceholder')}
          maxLength={textLengthLimits.email}
          value={email}
          disabled={isCreating}
          onText={setEmail}
        />
        <SellerStoreField
          activeStores={activeStores}
          value={storeId}
          disabled={isCreating}
          onChange={setStoreId}
        />
        <SellerPasswordField
          label={t('mobileBusinessUsers.create.password')}
          value={password}
          disabled={isCreating}
          onChange={setPassword}
        />
      </form>
    </BottomSheet>
  );
}
