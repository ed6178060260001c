/*
 * Asks for confirmation before a draft is deleted or its sheet is left. `sheet.dialog` decides
 * which question is shown, and null shows none. Nothing is stored here: each button calls a method
 * of `sheet`, and its busy and status fields come back to lock the buttons and choose the texts.
 */
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { ConfirmSheet } from '../../ui/ConfirmSheet';
import { useText } from '../../ui/use-text';
import { translateTransferText } from './transfer-texts';
import type { TransferDialog, TransferSheet } from './use-transfer-sheet';

export function DraftDialogs({ sheet }: { sheet: TransferSheet }) {
  const t = useText(translateTransferText);
  const { dialog } = sheet;
  if (dialog === null) return null;
  if (dialog.kind === 'leave') return <LeaveDialog sheet={sheet} dialog={dialog} />;
  // Each kind other than `leave` ends up here, so a new kind of dialog needs its own branch above,
  // or it would show the delete question and call `remove`.
  return (
    <ConfirmSheet
      title={t('mobileProducts.transferDraft.confirm.deleteTitle')}
      description={t('mobileProducts.transferDraft.confirm.deleteDescription')}
      instruction={t('mobileProducts.transferDraft.confirm.deleteImpact')}
      confirmLabel={t('mobileProducts.transferDraft.confirm.delete')}
      isConfirming={sheet.busyAction === 'delete'}
      confirmingLabel={t('mobileProducts.transferDraft.delete.pending')}
      onCancel={sheet.closeDialog}
      onConfirm={sheet.remove}
    />
  );
}

function LeaveDialog({
  sheet,
  dialog,
}: {
  sheet: TransferSheet;
  /**
   * Narrowed to the `leave` kind for its `to`, which both ways out hand on to the sheet.
   */
  dialog: Extract<TransferDialog, { kind: 'leave' }>;
}) {
  const t = useText(translateTransferText);
  const { isKept, status, isBusy, insteadOfListId } = sheet;
  const kind = isKept ? 'save' : 'empty';
  // A failed save changes the explanation and the label of the exit button, whereas the title
  // depends on `isKept` alone.
  const hasFailed = status === 'error';
  // Lines that the server refused wait in their own list, whether they are saved now or later.
  const canDiscard = !isKept || hasFailed || insteadOfListId !== null;
  // The buttons follow from the flags. A list that isn't kept offers staying or leaving. A kept
  // one without trouble offers staying or saving, with no way to discard. A kept one whose save
  // failed offers all three. While busy, the buttons and the closing of the sheet are blocked, so
  // a second answer can't cut into the running one.
  return (
    <BottomSheet
      compact
      title={t(`mobileProducts.transferDraft.confirm.${kind}Title`)}
      description={t(`mobileProducts.transferDraft.confirm.${kind}Description`)}
      descriptionMode="visible"
      closeDisabled={isBusy}
      onClose={sheet.closeDialog}
      footer={
        <>
          <Button look="secondary" disabled={isBusy} onClick={sheet.closeDialog}>
            {t('mobileProducts.transferDraft.confirm.stay')}
          </Button>
          {canDiscard && (
            <Button look="secondary" disabled={isBusy} onClick={() => sheet.discardAndLeave(dialog.to)}>
              {t(`mobileProducts.transferDraft.confirm.${hasFailed ? 'discardAndExit' : 'exit'}`)}
            </Button>
          )}
          {isKept && (
            <Button
              busy={isBusy}
              busyLabel={t('mobileProducts.transferDraft.save.pending')}
              onClick={() => sheet.saveAndLeave(dialog.to)}
            >
              {t('mobileProducts.transferDraft.confirm.saveAndContinue')}
            </Button>
          )}
        </>
      }
    >
      <p className="text-ink-muted">
        {t(`mobileProducts.transferDraft.confirm.${hasFailed ? 'failedSave' : kind}Impact`)}
      </p>
    </BottomSheet>
  );
}
