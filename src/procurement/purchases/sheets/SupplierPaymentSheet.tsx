import { Button } from '../../../ui/Button';
import { FormSheet } from '../../../ui/FormSheet';
import { NumberField } from '../../../ui/NumberField';
import { useText } from '../../../ui/use-text';
import { BookedDayField } from '../../ui/BookedDayField';
import { NoteField } from '../../ui/NoteField';
import { SupplierBalanceLabel } from '../../ui/SupplierBalanceLabel';
import { translateSheetsText } from './sheets-texts';
import { type SupplierPaymentOptions, useSupplierPayment } from './use-supplier-payment';

export function SupplierPaymentSheet(options: SupplierPaymentOptions) {
  const t = useText(translateSheetsText);
  const { supplier, fields, change, payWholeDebt, submit } = useSupplierPayment(options);
  const { supplierName, currency, balanceLocal } = supplier;
  return (
    <FormSheet
      title={t('mobileProcurement.payment.title', { supplier: supplierName })}
      description={t('mobileProcurement.payment.description')}
      descriptionMode="visible"
      submit={submit}
      submitLabel={t('mobileProcurement.payment.record')}
      onClose={options.onClose}
    >
      <div className="flex min-h-12 flex-row-reverse items-center justify-between gap-3">
        <SupplierBalanceLabel value={balanceLocal} currency={currency} />
        {balanceLocal > 0 && (
          <Button look="secondary" compact onClick={payWholeDebt}>
            {t('mobileProcurement.payment.fullDebt')}
          </Button>
        )}
      </div>
      <BookedDayField
        required
        label={t('mobileProcurement.payment.date')}
        value={fields.dayKey}
        onChange={(dayKey) => change({ dayKey })}
      />
      <NumberField
        required
        kind="positiveDecimal"
        label={t('mobileProcurement.payment.amount', { currency })}
        placeholder={currency === 'CNY' ? '100' : '2500'}
        unit={currency}
        value={fields.amount}
        onText={(amount) => change({ amount })}
      />
      <NoteField value={fields.note} onText={(note) => change({ note })} />
    </FormSheet>
  );
}
