import type { ReactNode } from 'react';
import { Alert } from '../../../ui/Alert';
import { useText } from '../../../ui/use-text';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';

interface RefusedChangesProps {
  /** In words, with what was typed; nothing is drawn without any. */
  changes: readonly string[];
  /** What can be done instead. */
  children?: ReactNode;
}

/** What a refused edit had changed of something that history holds by now. */
export function RefusedChanges({ changes, children }: RefusedChangesProps) {
  const t = useText(translatePurchaseDetailText);
  if (changes.length === 0) return null;
  return (
    <Alert tone="warning" role="note">
      <p className="font-semibold wrap-anywhere">
        {t('mobilePurchaseDetail.edit.refused', { changes: changes.join(' · ') })}
      </p>
      {children}
    </Alert>
  );
}
