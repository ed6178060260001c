import { ConfirmSheet } from '../../ui/ConfirmSheet';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

export interface DraftRemovalDialogProps {
  isCorrectionDraft: boolean;
  onCancel: () => void;
  onConfirm: () => void;
}

export function DraftRemovalDialog({ isCorrectionDraft, onCancel, onConfirm }: DraftRemovalDialogProps) {
  const t = useText(translateSalesText);
  const kind = isCorrectionDraft ? 'correction' : 'standard';
  return (
    <ConfirmSheet
      title={t(`sales.draftRemoval.title.${kind}`)}
      description={t(`sales.draftRemoval.description.${kind}`)}
      instruction={t('sales.draftRemoval.instruction')}
      cancelLabel={t('sales.draftRemoval.action.cancel')}
      confirmLabel={t(`sales.draftRemoval.action.confirm${isCorrectionDraft ? 'Correction' : 'Standard'}`)}
      onCancel={onCancel}
      onConfirm={onConfirm}
    />
  );
}
