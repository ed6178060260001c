import { useEffect, useMemo, useState } from 'react';
import type { SaleDraftLine } from '../../domain/records/sale-drafts';

const undoOfferMs = 5_000;

/** A line that was just removed, offered back for a few seconds. */
export interface PendingUndo {
  draftId: string;
  line: SaleDraftLine;
}

export type CustomerSheetMode = 'search' | 'create';

export interface SalePageSheetState {
  isCustomerSheetOpen: boolean;
  customerSheetMode: CustomerSheetMode;
  isVariantSheetOpen: boolean;
  isVoiceSheetOpen: boolean;
  isFinalizeSheetOpen: boolean;
  pendingUndo: PendingUndo | null;
  openCustomerSheet: () => void;
  closeCustomerSheet: () => void;
  showCustomerCreate: () => void;
  showCustomerSearch: () => void;
  openVariantSheet: () => void;
  closeVariantSheet: () => void;
  openVoiceSheet: () => void;
  closeVoiceSheet: () => void;
  openFinalizeSheet: () => void;
  closeFinalizeSheet: () => void;
  pushUndo: (undo: PendingUndo) => void;
  clearUndo: () => void;
}

/** The operations keep their identity for the life of the screen. */
export function useSalePageSheetState(pauseUndoDismissal = false): SalePageSheetState {
  const [isCustomerSheetOpen, setCustomerSheetOpen] = useState(false);
  const [customerSheetMode, setCustomerSheetMode] = useState<CustomerSheetMode>('search');
  const [isVariantSheetOpen, setVariantSheetOpen] = useState(false);
  const [isVoiceSheetOpen, setVoiceSheetOpen] = useState(false);
  const [isFinalizeSheetOpen, setFinalizeSheetOpen] = useState(false);
  const [pendingUndo, setPendingUndo] = useState<PendingUndo | null>(null);

  useEffect(() => {
    if (pendingUndo === null || pauseUndoDismissal) return;
    const timer = window.setTimeout(() => setPendingUndo(null), undoOfferMs);
    return () => window.clearTimeout(timer);
  }, [pendingUndo, pauseUndoDismissal]);

  const operations = useMemo(() => {
    const setCustomerSheet = (isOpen: boolean) => {
      setCustomerSheetMode('search');
      setCustomerSheetOpen(isOpen);
    };
    return {
      openCustomerSheet: () => setCustomerSheet(true),
      closeCustomerSheet: () => setCustomerSheet(false),
      showCustomerCreate: () => setCustomerSheetMode('create'),
      showCustomerSearch: () => setCustomerSheetMode('search'),
      openVariantSheet: () => setVariantSheetOpen(true),
      closeVariantSheet: () => setVariantSheetOpen(false),
      openVoiceSheet: () => setVoiceSheetOpen(true),
      closeVoiceSheet: () => setVoiceSheetOpen(false),
      openFinalizeSheet: () => setFinalizeSheetOpen(true),
      closeFinalizeSheet: () => setFinalizeSheetOpen(false),
      pushUndo: (undo: PendingUndo) => setPendingUndo(undo),
      clearUndo: () => setPendingUndo(null),
    };
  }, []);

  return {
    isCustomerSheetOpen,
    customerSheetMode,
    isVariantSheetOpen,
    isVoiceSheetOpen,
    isFinalizeSheetOpen,
    pendingUndo,
    ...operations,
  };
}
