import { useState } from 'react';
import { requireNumber } from '../../../domain/format/typed-numbers';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveTodayDayKey } from '../../../ui/use-live-today-day-key';
import { type SheetSubmit, useSheetSubmit } from '../../../ui/use-sheet-submit';
import type { SingleRun } from '../../../ui/use-single-run';
import { recordPurchaseShortage } from '../../commands/shortages';
import type { ProcurementOverview, TransitLineRow } from '../overview/procurement-overview';
import { translateSheetsText } from './sheets-texts';

interface ShortageFields {
  dayKey: string;
  /** Null until it is typed: then all that lies in no cargo is missing, whatever that is by now. */
  quantity: string | null;
  note: string;
}

export interface ShortageState {
  fields: ShortageFields;
  quantityText: string;
  /** What lies in no cargo now. */
  freePieces: number;
  change: (typed: Partial<ShortageFields>) => void;
  submit: SheetSubmit;
}

export interface ShortageOptions {
  openedRow: TransitLineRow;
  overview: ProcurementOverview;
  guard: SingleRun;
  onClose: () => void;
}

export function useShortage({ openedRow, overview, guard, onClose }: ShortageOptions): ShortageState {
  const { locale } = useLocale();
  const today = useLiveTodayDayKey();
  const [typed, setTyped] = useState<Partial<ShortageFields>>({});
  const fields = { dayKey: today, quantity: null, note: '', ...typed };
  const { purchaseId, purchaseLineId } = openedRow;
  const row = overview.transitLineRows.find((line) => line.purchaseLineId === purchaseLineId);
  const freePieces = row?.unassignedQuantityPieces ?? 0;
  const quantityText = fields.quantity ?? String(freePieces);
  return {
    fields,
    quantityText,
    freePieces,
    change: (more) => setTyped((current) => ({ ...current, ...more })),
    submit: useSheetSubmit({
      guard,
      save: () =>
        recordPurchaseShortage({
          purchaseId,
          purchaseLineId,
          dayKey: fields.dayKey,
          quantityPieces: requireNumber(quantityText, 'positiveWhole'),
          note: fields.note,
        }),
      failureText: translateSheetsText(locale, 'mobileProcurement.error.saveShortage'),
      onSaved: onClose,
    }),
  };
}
