// Asks before something of a purchase is deleted or taken back.
import { Alert } from '../../../ui/Alert';
import { ConfirmSheet } from '../../../ui/ConfirmSheet';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { purchaseFieldsOf } from '../../commands/purchase-form';
import { deletePurchase, savePurchase } from '../../commands/purchases';
import { voidPurchaseReceipt } from '../../commands/receipt-voids';
import { deletePurchaseShortage } from '../../commands/shortages';
import { useWayToPurchases } from '../../ui/use-way-to-purchases';
import type { PurchaseDetailView } from '../model/purchase-detail';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';
import type { PurchaseConfirmTarget } from '../model/purchase-sheet';

interface ConfirmActionSheetProps {
  view: PurchaseDetailView;
  target: PurchaseConfirmTarget;
  syncRefusal: string | null;
  onClose: () => void;
}

export function ConfirmActionSheet({ view, target, syncRefusal, onClose }: ConfirmActionSheetProps) {
  const t = useText(translatePurchaseDetailText);
  const toPurchases = useWayToPurchases();
  const name = actionNames[target.kind];
  const lineName =
    target.kind === 'line' && view.lineRows.find(({ line }) => line.id === target.lineId)?.line.modelName;
  const submit = useSheetSubmit({
    save: () => runAction(target, view),
    failureText: t(`mobilePurchaseDetail.error.${name}`),
    refusal: isLineChanged(target, view) ? t('mobilePurchaseDetail.error.lineChanged') : syncRefusal,
    onSaved: target.kind === 'purchase' ? toPurchases : onClose,
  });
  return (
    <ConfirmSheet
      title={t(`mobilePurchaseDetail.confirm.${name}Title`)}
      description={t(`mobilePurchaseDetail.confirm.${name}Description`, {
        line: lineName || t('mobilePurchaseDetail.confirm.thisLine'),
      })}
      cancelLabel={t('mobilePurchaseDetail.confirm.cancel')}
      confirmLabel={t(`mobilePurchaseDetail.confirm.${name}`)}
      isConfirming={submit.isPending}
      confirmingLabel={t('mobilePurchaseDetail.confirm.pending')}
      error={submit.errorText}
      onCancel={onClose}
      onConfirm={() => submit.submit()}
    >
      <Alert role="note" className="my-2">
        <p className="font-medium">{t('mobilePurchaseDetail.confirm.impact')}</p>
        <p>{t(`mobilePurchaseDetail.confirm.${impactKey(target, view)}`)}</p>
      </Alert>
    </ConfirmSheet>
  );
}

async function runAction(target: PurchaseConfirmTarget, view: PurchaseDetailView): Promise<unknown> {
  switch (target.kind) {
    case 'purchase':
      return deletePurchase(view.bundle.purchase.id);
    case 'line':
      return saveWithoutLine(target.lineId, view);
    case 'shortage':
      return deletePurchaseShortage(target.shortageId);
    case 'receipt':
      return voidPurchaseReceipt(target.receiptId);
  }
}

async function saveWithoutLine(lineId: string, { bundle }: PurchaseDetailView): Promise<unknown> {
  const opened = purchaseFieldsOf(bundle.purchase, bundle.lines);
  const lines = opened.lines.filter(({ id }) => id !== lineId);
  return savePurchase({ ...opened, purchaseId: bundle.purchase.id, lines, opened });
}

const actionNames = {
  purchase: 'deletePurchase',
  line: 'deleteLine',
  shortage: 'deleteShortage',
  receipt: 'voidReceipt',
} as const;

function impactKey(target: PurchaseConfirmTarget, { lineRows, bundle }: PurchaseDetailView) {
  switch (target.kind) {
    case 'purchase':
      return 'irreversible';
    case 'line': {
      const hasProtectedRows = lineRows.some(({ line, lock }) => line.id !== target.lineId && lock !== null);
      return hasProtectedRows ? 'lineProtectedImpact' : 'lineImpact';
    }
    case 'shortage':
      return isFoundAndPaid(target.shortageId, bundle) ? 'paidShortageImpact' : 'deleteShortageImpact';
    case 'receipt':
      return 'voidReceiptImpact';
  }
}

/** The supplier's account may then count them with the order, and by their sum as well. */
function isFoundAndPaid(
  shortageId: string,
  { shortages, corrections }: PurchaseDetailView['bundle'],
): boolean {
  const lineId = shortages.find(({ id }) => id === shortageId)?.purchaseLineId;
  return corrections.some(
    ({ purchaseLineId, quantityDeltaPieces, amountLocalDelta }) =>
      purchaseLineId === lineId && quantityDeltaPieces > 0 && amountLocalDelta > 0,
  );
}

/** The line is gone, or became the only one, since the question was asked. */
function isLineChanged(target: PurchaseConfirmTarget, { lineRows }: PurchaseDetailView): boolean {
  if (target.kind !== 'line') return false;
  return lineRows.length < 2 || !lineRows.some(({ line }) => line.id === target.lineId);
}
