import { voidCreditPayout } from '../../../accounting/payments/credit-payouts';
import { voidSettlement } from '../../../accounting/payments/settlement-voids';
import { isRemoteSyncEnabled } from '../../../platform/run-mode';
import { Alert } from '../../../ui/Alert';
import { AmountRow } from '../../../ui/AmountRow';
import { ConfirmSheet } from '../../../ui/ConfirmSheet';
import { Money } from '../../../ui/Money';
import { useToast } from '../../../ui/toasts';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import type { PaymentRecordRow } from '../model/payment-details';
import { translateSheetText } from './sheet-texts';

interface VoidPaymentSheetProps {
  payment: PaymentRecordRow;
  onClose: () => void;
}

/** Takes back a debt payment or the payout of an advance. */
export function VoidPaymentSheet({ payment, onClose }: VoidPaymentSheetProps) {
  const t = useText(translateSheetText);
  const toast = useToast();
  const isPayout = payment.kind === 'credit-payout';
  const words = isPayout ? 'voidCreditPayout' : 'voidPayment';
  const { isPending, errorText, submit } = useSheetSubmit({
    save: async () => {
      await (isPayout ? voidCreditPayout : voidSettlement)(payment.id);
      toast.success(t(`customers.detail.${words}.${isRemoteSyncEnabled() ? 'shared' : 'local'}`));
    },
    failureText: t(`customers.sheet.${words}.error`),
    onSaved: onClose,
  });
  return (
    <ConfirmSheet
      title={t(`customers.sheet.${words}.title`)}
      description={t(`customers.sheet.${words}.description`)}
      cancelLabel={t('customers.sheet.close')}
      confirmLabel={t(`customers.sheet.${words}.title`)}
      confirmingLabel={t('customers.sheet.voidPayment.progress')}
      isConfirming={isPending}
      error={errorText}
      onCancel={onClose}
      onConfirm={() => submit()}
    >
      <h3 className="pt-2 text-heading">{t('customers.sheet.voidPayment.check')}</h3>
      <AmountRow label={t('customers.sheet.voidPayment.amount')}>
        <Money>{payment.amountLabel}</Money>
      </AmountRow>
      <AmountRow label={t('customers.sheet.voidPayment.date')}>{payment.createdLabel}</AmountRow>
      <AmountRow
        label={t(
          isPayout ? 'customers.sheet.voidCreditPayout.method' : 'customers.sheet.voidPayment.allocation',
        )}
      >
        {isPayout ? payment.methodLabel : payment.allocationLabel}
      </AmountRow>
      <Alert tone="warning" className="mt-2">
        {t(`customers.sheet.${words}.warning`)}
      </Alert>
    </ConfirmSheet>
  );
}
