// What is owed to one supplier, in his money, and how it came about.
import { UserX } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { DetailLoadingState } from '../../ui/loading';
import { PageFrame } from '../../ui/PageFrame';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import { useWayToPurchases } from '../ui/use-way-to-purchases';
import { PaymentReversalSheet } from './PaymentReversalSheet';
import { SupplierHero } from './SupplierHero';
import { SupplierLedgerBand } from './SupplierLedgerBand';
import { SupplierPurchasesBand } from './SupplierPurchasesBand';
import { SupplierSheet } from './SupplierSheet';
import {
  loadSupplierAccount,
  type SupplierAccountView,
  type SupplierLedgerRowView,
} from './supplier-account';
import { translateSupplierText } from './supplier-texts';

export function SupplierAccountScreen({ supplierId }: { supplierId: string }) {
  const t = useText(translateSupplierText);
  const toPurchases = useWayToPurchases();
  const account = useLiveQuery(() => loadSupplierAccount(supplierId), [supplierId]);
  return (
    <PageFrame
      data={account}
      loading={
        <DetailLoadingState
          title={t('mobileSupplier.loading.title')}
          detail={t('mobileSupplier.loading.detail')}
        />
      }
      empty={
        account === null && (
          <EmptyState
            icon={<UserX className="size-7" />}
            title={t('mobileSupplier.notFound.title')}
            action={<Button onClick={toPurchases}>{t('mobileSupplier.action.backToPurchases')}</Button>}
          >
            {t('mobileSupplier.notFound.detail')}
          </EmptyState>
        )
      }
    >
      {(found) => found && <SupplierAccount account={found} />}
    </PageFrame>
  );
}

function SupplierAccount({ account }: { account: SupplierAccountView }) {
  const t = useText(translateSupplierText);
  const [isEditing, setEditing] = useState(false);
  const [reversedPayment, setReversedPayment] = useState<SupplierLedgerRowView | null>(null);
  const { supplier } = account;
  return (
    <>
      <SupplierHero account={account} onEdit={() => setEditing(true)} />
      <div className="grid grid-cols-1 items-start gap-x-2 lg:grid-cols-[minmax(0,1.4fr)_minmax(320px,1fr)]">
        <SupplierLedgerBand
          rows={account.ledgerRows}
          currency={supplier.currency}
          onReverse={setReversedPayment}
        />
        <SupplierPurchasesBand purchases={account.purchases} currency={supplier.currency} />
      </div>
      {isEditing && (
        <SupplierSheet
          supplier={supplier}
          title={t('mobileSupplier.edit.title')}
          description={t('mobileSupplier.edit.description')}
          notePlaceholder={t('mobileSupplier.edit.notePlaceholder')}
          onClose={() => setEditing(false)}
        />
      )}
      {reversedPayment && (
        <PaymentReversalSheet
          payment={reversedPayment}
          currency={supplier.currency}
          onClose={() => setReversedPayment(null)}
        />
      )}
    </>
  );
}
