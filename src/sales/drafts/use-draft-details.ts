// What kind of sale the draft is, and the day it belongs to.
import { useEffect, useEffectEvent, useRef } from 'react';
import { isStaleDraftDay, saleTypeKeepsCustomer } from '../../accounting/drafts/draft-rules';
import { setSaleDraftDay, updateSaleDraftDetails } from '../../accounting/drafts/draft-store';
import { readManualDayKey, writeManualDayKey } from '../../accounting/drafts/manual-days';
import { type DayKey, toDayKey } from '../../domain/format/days';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { SaleType } from '../../domain/records/sales';
import type { PageMessages } from '../screen/use-page-messages';
import { useSalesText } from '../screen/use-sales-text';
import type { SaleDrafts } from './use-sale-drafts';

export interface DraftDetails {
  changeSaleType: (saleType: SaleType) => Promise<void>;
  /** Answers whether the day was saved. */
  applyDraftDay: (dayKey: DayKey) => Promise<boolean>;
}

export function useDraftDetails({
  draft,
  today,
  drafts,
  messages,
  closeCustomerPicker,
}: {
  draft: SaleDraft | null;
  today: DayKey;
  drafts: SaleDrafts;
  messages: PageMessages;
  closeCustomerPicker: () => void;
}): DraftDetails {
  const t = useSalesText();
  /** Each draft is looked at once a day, so that a day chosen by hand stays. */
  const checkedDaysRef = useRef(new Set<string>());
  /** A wrong tap on «Розница» must not cost the customer. */
  const droppedRef = useRef<{ draftId: string; customerId: string } | null>(null);
  const isCorrection = draft !== null && draft.correctionSourceSaleId !== null;

  const moveToTodayIfStale = useEffectEvent((shown: SaleDraft) => {
    const check = dayCheckKey(shown.id, today);
    if (checkedDaysRef.current.has(check)) return;
    if (!isStaleDraftDay(shown, Date.now(), readManualDayKey(shown.id))) return;
    checkedDaysRef.current.add(check);
    setSaleDraftDay(shown.id, today).catch((error) => {
      checkedDaysRef.current.delete(check);
      messages.showError(error, t('sales.new.error.draftDateUpdate'));
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new day is a reason to look again
  useEffect(() => {
    if (draft !== null) moveToTodayIfStale(draft);
  }, [draft, today]);

  return {
    async changeSaleType(saleType) {
      messages.clearPageFeedback();
      if (isCorrection && saleType === 'return') {
        return messages.show({ pageError: t('sales.new.error.correctionReturn') });
      }
      try {
        const draftId = await drafts.resolveActiveDraftId(saleType);
        const isKept = saleTypeKeepsCustomer(saleType);
        if (!isKept && draft?.customerId) droppedRef.current = { draftId, customerId: draft.customerId };
        const dropped = droppedRef.current;
        const givesBack = isKept && dropped?.draftId === draftId && draft?.customerId === null;
        await updateSaleDraftDetails({
          draftId,
          saleType,
          ...(givesBack && { customerId: dropped.customerId }),
        });
        if (givesBack) droppedRef.current = null;
        if (!saleTypeKeepsCustomer(saleType)) closeCustomerPicker();
      } catch (error) {
        messages.showError(error, t('sales.new.error.saleTypeChange'));
      }
    },

    async applyDraftDay(dayKey) {
      messages.clearPageFeedback();
      const now = toDayKey(Date.now());
      // The picker's own limit does not stop a date that is typed.
      if (isCorrection || dayKey > now) return false;
      try {
        const draftId = await drafts.resolveActiveDraftId();
        checkedDaysRef.current.add(dayCheckKey(draftId, now));
        await setSaleDraftDay(draftId, dayKey);
        writeManualDayKey(draftId, dayKey === now ? null : dayKey);
        return true;
      } catch {
        return false;
      }
    },
  };
}

const dayCheckKey = (draftId: string, today: DayKey) => `${draftId}:${today}`;
