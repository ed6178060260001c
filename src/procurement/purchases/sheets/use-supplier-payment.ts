import { useState } from 'react';
import { scaledDecimalToText } from '../../../domain/format/scaled-decimals';
import { requireNumber } from '../../../domain/format/typed-numbers';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveTodayDayKey } from '../../../ui/use-live-today-day-key';
import { type SheetSubmit, useSheetSubmit } from '../../../ui/use-sheet-submit';
import type { SingleRun } from '../../../ui/use-single-run';
import { createSupplierPayment } from '../../commands/supplier-payments';
import type { ProcurementOverview, SupplierOverviewRow } from '../overview/procurement-overview';
import { translateSheetsText } from './sheets-texts';

interface PaymentFields {
  dayKey: string;
  amount: string;
  note: string;
}

export interface SupplierPaymentState {
  /** As it is now: another phone may have paid meanwhile. */
  supplier: SupplierOverviewRow;
  fields: PaymentFields;
  change: (typed: Partial<PaymentFields>) => void;
  payWholeDebt: () => void;
  submit: SheetSubmit;
}

export interface SupplierPaymentOptions {
  openedSupplier: SupplierOverviewRow;
  overview: ProcurementOverview;
  guard: SingleRun;
  onClose: () => void;
}

export function useSupplierPayment({
  openedSupplier,
  overview,
  guard,
  onClose,
}: SupplierPaymentOptions): SupplierPaymentState {
  const { locale } = useLocale();
  const today = useLiveTodayDayKey();
  const [typed, setTyped] = useState<Partial<PaymentFields>>({});
  const fields = { dayKey: today, amount: '', note: '', ...typed };
  const { supplierId } = openedSupplier;
  const supplier = overview.supplierRows.find((row) => row.supplierId === supplierId) ?? openedSupplier;
  const change = (more: Partial<PaymentFields>) => setTyped((current) => ({ ...current, ...more }));
  return {
    supplier,
    fields,
    change,
    payWholeDebt: () => change({ amount: scaledDecimalToText(supplier.balanceLocal) }),
    submit: useSheetSubmit({
      guard,
      save: () =>
        createSupplierPayment({
          supplierId,
          dayKey: fields.dayKey,
          amountLocal: requireNumber(fields.amount, 'positiveDecimal'),
          note: fields.note,
        }),
      failureText: translateSheetsText(locale, 'mobileProcurement.error.savePayment'),
      onSaved: onClose,
    }),
  };
}
