// What the server refused of this purchase. Until its own version is back, nothing here can be changed.
import { useState } from 'react';
import { discardFailedMutation } from '../../sync/exchange/recovery';
import { sendColleaguesMutation } from '../../sync/queue/mutation-accounts';
import { awaitsEdit, isLeftByColleague, needsManualReconciliation } from '../../sync/queue/mutations';
import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { rejectionCauseText } from '../../sync/status/failure-help';
import { describeMutationForDisplay } from '../../sync/status/mutation-card';
import { OperationSummary } from '../../sync/status/OperationSummary';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { ConfirmSheet } from '../../ui/ConfirmSheet';
import { useLocale } from '../../ui/LocaleProvider';
import { useSheetSubmit } from '../../ui/use-sheet-submit';
import { useText } from '../../ui/use-text';
import { returnToForm } from '../../ui/use-unsaved-form';
import { returnedProcurementForm, wasTypedInForm } from '../purchases/sheets/returned-forms';
import type { PurchaseDetailView } from './model/purchase-detail';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';

export function RefusedChangesBand({ mutations }: { mutations: PurchaseDetailView['blockingMutations'] }) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const [isAsking, setAsking] = useState(false);
  // The server has never seen these: they are sent, and given up only one by one, where the others are.
  const unsentMutations = mutations.filter(isLeftByColleague);
  // What only waits for an edit was never refused.
  const discardableMutations = mutations.filter(
    (mutation) =>
      !needsManualReconciliation(mutation) && !isLeftByColleague(mutation) && !awaitsEdit(mutation),
  );
  const send = useSheetSubmit({
    save: async () => {
      for (const { id } of unsentMutations) await sendColleaguesMutation(id);
    },
    failureText: translateAppShellText(locale, 'appShell.sync.recovery.retryFailed'),
    onSaved: () => undefined,
  });
  const restore = useSheetSubmit({
    save: async () => {
      for (const mutation of discardableMutations) {
        const returned = wasTypedInForm(mutation) ? await returnedProcurementForm(mutation) : null;
        await discardFailedMutation(mutation.id, () => returned && returnToForm(returned));
      }
    },
    failureText: t('mobilePurchaseDetail.error.restore'),
    onSaved: () => setAsking(false),
  });
  return (
    <Band role="alert" padded>
      <p className="text-small font-medium text-danger">{t('mobilePurchaseDetail.sync.eyebrow')}</p>
      <h2 className="text-heading">{t('mobilePurchaseDetail.sync.title')}</h2>
      {discardableMutations.length > 0 && (
        <p className="mt-1 text-ink-muted">{t('mobilePurchaseDetail.sync.detail')}</p>
      )}
      <ul className="mt-3 grid gap-3">
        {mutations.map((mutation) => (
          <li key={mutation.id}>
            <OperationSummary card={describeMutationForDisplay(mutation, locale)} />
            <Alert role="note" className="mt-1">
              <p>
                {mutation.lastErrorMessage
                  ? rejectionCauseText(mutation, locale)
                  : t('mobilePurchaseDetail.sync.rejected')}
              </p>
              {needsManualReconciliation(mutation) && <p>{t('mobilePurchaseDetail.sync.manual')}</p>}
            </Alert>
          </li>
        ))}
      </ul>
      {send.errorText && <Alert className="mt-3">{send.errorText}</Alert>}
      {unsentMutations.length > 0 && (
        <Button
          look="secondary"
          busy={send.isPending}
          busyLabel={translateAppShellText(locale, 'appShell.sync.recovery.sending')}
          onClick={() => send.submit()}
          className="mt-4 w-full"
        >
          {translateAppShellText(locale, 'appShell.sync.recovery.send')}
        </Button>
      )}
      {discardableMutations.length > 0 && (
        <Button look="secondary" isDanger onClick={() => setAsking(true)} className="mt-4 w-full">
          {t('mobilePurchaseDetail.sync.restore')}
        </Button>
      )}
      {isAsking && (
        <ConfirmSheet
          title={t('mobilePurchaseDetail.sync.restoreTitle')}
          description={t('mobilePurchaseDetail.sync.restoreDescription')}
          confirmLabel={t('mobilePurchaseDetail.sync.restoreConfirm')}
          isConfirming={restore.isPending}
          confirmingLabel={t('mobilePurchaseDetail.sync.restoring')}
          error={restore.errorText}
          onCancel={() => setAsking(false)}
          onConfirm={() => restore.submit()}
        />
      )}
    </Band>
  );
}
