import { useState } from 'react';
import { correctDebtEntry } from '../../../accounting/voids/void-mutators';
import { readNumber } from '../../../domain/format/typed-numbers';
import { isRemoteSyncEnabled } from '../../../platform/run-mode';
import { Alert } from '../../../ui/Alert';
import { AmountRow } from '../../../ui/AmountRow';
import { FormSheet } from '../../../ui/FormSheet';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useToast } from '../../../ui/toasts';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { moneyText } from '../../balances/balance-labels';
import type { SaleRecordRow } from '../model/customer-detail-model';
import { AmountField, NoteField } from './entry-fields';
import { moneyToastMs } from './money-toasts';
import { translateSheetText } from './sheet-texts';

interface CorrectDebtSheetProps {
  debt: SaleRecordRow;
  customerLabel: string;
  onClose: () => void;
}

export function CorrectDebtSheet({ debt, customerLabel, onClose }: CorrectDebtSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateSheetText);
  const toast = useToast();
  const money = (amount: number) => moneyText(amount, locale);
  const [amountText, setAmountText] = useState('');
  const [note, setNote] = useState('');
  const { value, error } = readNumber(amountText, 'money', locale);
  const amount = value ?? 0;
  const isSame = amount === debt.totalAmount;
  const { paidAmount } = debt;
  const submit = useSheetSubmit({
    save: async () => {
      await correctDebtEntry({ saleId: debt.id, amount, note });
      toast.success(t('customers.detail.correctDebt.title'), {
        description: t(
          isRemoteSyncEnabled()
            ? 'customers.detail.void.pendingServer'
            : 'customers.detail.correctDebt.local',
        ),
        durationMs: moneyToastMs,
      });
    },
    failureText: t('customers.sheet.correctDebt.error'),
    onSaved: onClose,
  });
  return (
    <FormSheet
      title={t('customers.sheet.correctDebt.title')}
      description={t('customers.sheet.correctDebt.description')}
      descriptionMode="visible"
      submit={submit}
      submitLabel={t('customers.sheet.correctDebt.confirm')}
      busyLabel={t('customers.sheet.correctDebt.submitting')}
      isDisabled={amount === 0 || isSame}
      onClose={onClose}
    >
      <div>
        <p className="text-small text-ink-muted">{`${customerLabel} · ${debt.finalizedLabel}`}</p>
        <AmountRow label={t('customers.sheet.correctDebt.current')}>
          <Money>{money(debt.totalAmount)}</Money>
        </AmountRow>
        <AmountRow label={t('customers.sheet.correctDebt.paid')}>
          <Money>{money(paidAmount)}</Money>
        </AmountRow>
      </div>
      <AmountField
        label={t('customers.sheet.correctDebt.amount')}
        error={error ?? (isSame && t('customers.sheet.correctDebt.sameAmount'))}
        value={amountText}
        disabled={submit.isPending}
        onChange={setAmountText}
      />
      <NoteField value={note} disabled={submit.isPending} onChange={setNote} />
      {paidAmount > 0 && (
        <Alert tone="info">
          {t('customers.sheet.correctDebt.paidToCredit', { amount: money(paidAmount) })}
        </Alert>
      )}
    </FormSheet>
  );
}
