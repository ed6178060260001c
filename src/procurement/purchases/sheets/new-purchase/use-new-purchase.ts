import { useState } from 'react';
import type { Supplier } from '../../../../domain/records/procurement';
import { useLocale } from '../../../../ui/LocaleProvider';
import { useLiveTodayDayKey } from '../../../../ui/use-live-today-day-key';
import { useSharedForm } from '../../../../ui/use-shared-form';
import { type SheetSubmit, useSheetSubmit } from '../../../../ui/use-sheet-submit';
import type { SingleRun } from '../../../../ui/use-single-run';
import { useUnsavedForm } from '../../../../ui/use-unsaved-form';
import { savePurchase } from '../../../commands/purchases';
import { emptyPurchaseLineForm, type PurchaseLineForm } from '../../../line-form/purchase-line-form';
import type { ProcurementOverview } from '../../overview/procurement-overview';
import {
  type NewPurchase,
  newPurchaseForm,
  newPurchaseFormName,
  newPurchaseInputOf,
  newPurchaseSchema,
} from './new-purchase-form';
import { translateNewPurchaseText } from './new-purchase-texts';

export interface NewPurchaseState {
  purchase: NewPurchase;
  orderedDayKey: string;
  /** Those who can be ordered from. */
  suppliers: readonly Supplier[];
  /** Undefined while none is chosen. */
  supplier: Supplier | undefined;
  change: (typed: Partial<Omit<NewPurchase, 'newPurchaseId' | 'lines'>>) => void;
  changeLine: (line: PurchaseLineForm) => void;
  addLine: () => void;
  removeLine: (lineId: string) => void;
  submit: SheetSubmit;
  /** Gives up what was typed. */
  cancel: () => void;
}

export interface NewPurchaseOptions {
  overview: ProcurementOverview;
  guard: SingleRun;
  onClose: () => void;
}

export function useNewPurchase({ overview, guard, onClose }: NewPurchaseOptions): NewPurchaseState {
  const { locale } = useLocale();
  const today = useLiveTodayDayKey();
  const suppliers = overview.suppliers.filter(({ isActive }) => isActive);
  const shared = useSharedForm({
    name: newPurchaseFormName,
    guard,
    savedElsewhereText: translateNewPurchaseText(locale, 'mobileProcurement.purchase.savedElsewhere'),
    onClose,
  });
  const {
    form: purchase,
    change,
    forget,
  } = useUnsavedForm(newPurchaseFormName, newPurchaseSchema, () => newPurchaseForm(suppliers[0]?.id ?? ''));
  // The same functions every time: a letter typed into one of many lines draws that line alone.
  const [lineActions] = useState(
    (): Pick<NewPurchaseState, 'changeLine' | 'removeLine'> => ({
      changeLine: (changed) =>
        change(({ lines }) => ({ lines: lines.map((line) => (line.id === changed.id ? changed : line)) })),
      removeLine: (lineId) => change(({ lines }) => ({ lines: lines.filter(({ id }) => id !== lineId) })),
    }),
  );
  const submit = useSheetSubmit({
    guard,
    save: () => savePurchase(newPurchaseInputOf(purchase, today)),
    failureText: translateNewPurchaseText(locale, 'mobileProcurement.error.savePurchase'),
    onSaved: () => shared.end(cancel),
  });

  function cancel() {
    forget();
    onClose();
  }

  return {
    purchase,
    orderedDayKey: purchase.orderedDayKey ?? today,
    suppliers,
    supplier: suppliers.find(({ id }) => id === purchase.supplierId),
    change,
    ...lineActions,
    addLine: () => change(({ lines }) => ({ lines: [...lines, emptyPurchaseLineForm()] })),
    submit,
    cancel,
  };
}
