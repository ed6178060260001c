// What kind of sale the draft is, and the day it belongs to.

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isStaleDraftDay, saleTypeKeepsCustomer } from '../../accounting/drafts/draft-rules';
import { findSaleDraft, setSaleDraftDay, updateSaleDraftDetails } from '../../accounting/drafts/draft-store';
import { readManualDayKey, writeManualDayKey } from '../../accounting/drafts/manual-days';
import { type DayKey, toDayKey } from '../../domain/format/days';
import { isCorrectionDraft, type SaleDraft } from '../../domain/records/sale-drafts';
import type { SaleType } from '../../domain/records/sales';
import { useText } from '../../ui/use-text';
import type { PageMessages } from '../screen/use-page-messages';
import { translateSalesText } from '../texts/sales-texts';
import { type AskedEdit, isAheadOf, notStoredYet } from '../view-model/asked-edits';
import { readDraftMemory, rememberOfDraft } from './draft-memory';
import type { SaleDrafts } from './use-sale-drafts';

interface AskedSaleType extends AskedEdit {
  draftId: string | undefined;
  saleType: SaleType;
}

export interface DraftDetails {
  /** As it was tapped last; the draft itself follows a moment later. */
  saleType: SaleType;
  changeSaleType: (saleType: SaleType) => Promise<void>;
  whenSaleTypeStored: () => Promise<unknown>;
  /** Answers whether the day was saved. */
  applyDraftDay: (dayKey: DayKey) => Promise<boolean>;
}

export function useDraftDetails({
  draft,
  storedSaleType,
  today,
  drafts,
  messages,
  closeCustomerPicker,
  whenCustomerStored,
}: {
  draft: SaleDraft | null;
  storedSaleType: SaleType;
  today: DayKey;
  drafts: SaleDrafts;
  messages: PageMessages;
  closeCustomerPicker: () => void;
  whenCustomerStored: () => Promise<void>;
}): DraftDetails {
  const t = useText(translateSalesText);
  /** Each draft is looked at once a day, so that a day chosen by hand stays. */
  const checkedDaysRef = useRef(new Set<string>());
  const [asked, setAsked] = useState<AskedSaleType | null>(null);
  const latestChange = useRef<Promise<unknown>>(Promise.resolve());
  const isCorrection = draft !== null && isCorrectionDraft(draft);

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

  const isAhead = asked !== null && asked.draftId === draft?.id && isAheadOf(draft, asked);
  return {
    saleType: isAhead ? asked.saleType : storedSaleType,
    async changeSaleType(saleType) {
      messages.clearPageFeedback();
      if (isCorrection && saleType === 'return') {
        return messages.show({ pageError: t('sales.new.error.correctionReturn') });
      }
      const asking: AskedSaleType = { draftId: draft?.id, saleType, storedAt: notStoredYet };
      setAsked(asking);
      const draftId = drafts.resolveActiveDraftId(saleType);
      // Two quick taps are stored in their order. The customer goes along: he may just be taken off.
      const change = Promise.all([latestChange.current, whenCustomerStored()]).then(async () =>
        storeSaleType(await draftId, saleType),
      );
      latestChange.current = change.catch(() => undefined);
      try {
        const storedAt = await change;
        setAsked((current) => (current === asking ? { ...asking, storedAt } : current));
        if (!saleTypeKeepsCustomer(saleType)) closeCustomerPicker();
      } catch (error) {
        setAsked((current) => (current === asking ? null : current));
        messages.showError(error, t('sales.new.error.saleTypeChange'));
      }
    },

    whenSaleTypeStored: () => latestChange.current,

    async applyDraftDay(dayKey) {
      messages.clearPageFeedback();
      const now = toDayKey(Date.now());
      // The picker's own limit does not stop a date that is typed.
      if (isCorrection || dayKey > now) return false;
      try {
        const draftId = await drafts.resolveActiveDraftId();
        checkedDaysRef.current.add(dayCheckKey(draftId, now));
        // First of all, or the day of an app that dies in between would pass for forgotten.
        writeManualDayKey(draftId, dayKey === now ? null : dayKey);
        await setSaleDraftDay(draftId, dayKey);
        return true;
      } catch {
        return false;
      }
    },
  };
}

const dayCheckKey = (draftId: string, today: DayKey) => `${draftId}:${today}`;

/** A wrong tap on «Розница» must not cost the customer: with «Опт» he is back. */
async function storeSaleType(draftId: string, saleType: SaleType): Promise<number> {
  const draft = await findSaleDraft(draftId);
  const customerId = draft?.customerId ?? readDraftMemory(draftId).setAsideCustomerId;
  const updatedAt = await updateSaleDraftDetails({ draftId, saleType, customerId });
  rememberOfDraft(draftId, { setAsideCustomerId: saleTypeKeepsCustomer(saleType) ? undefined : customerId });
  return updatedAt;
}
