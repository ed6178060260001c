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
  customerQuery: string;
  isVariantSheetOpen: boolean;
  variantQuery: string;
  isVoiceSheetOpen: boolean;
  isFinalizeSheetOpen: boolean;
  pendingUndo: PendingUndo | null;
  openCustomerSheet: () => void;
  closeCustomerSheet: () => void;
  showCustomerCreate: () => void;
  showCustomerSearch: () => void;
  changeCustomerQuery: (query: string) => void;
  openVariantSheet: (query?: string) => void;
  closeVariantSheet: () => void;
  changeVariantQuery: (query: string) => void;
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
  const [customerQuery, changeCustomerQuery] = useState('');
  const [isVariantSheetOpen, setVariantSheetOpen] = useState(false);
  const [variantQuery, changeVariantQuery] = useState('');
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
      changeCustomerQuery('');
      setCustomerSheetOpen(isOpen);
    };
    const setVariantSheet = (isOpen: boolean, query = '') => {
      changeVariantQuery(query);
      setVariantSheetOpen(isOpen);
    };
    return {
      openCustomerSheet: () => setCustomerSheet(true),
      closeCustomerSheet: () => setCustomerSheet(false),
      showCustomerCreate: () => setCustomerSheetMode('create'),
      showCustomerSearch: () => setCustomerSheetMode('search'),
      changeCustomerQuery,
      openVariantSheet: (query?: string) => setVariantSheet(true, query),
      closeVariantSheet: () => setVariantSheet(false),
      changeVariantQuery,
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
    customerQuery,
    isVariantSheetOpen,
    variantQuery,
    isVoiceSheetOpen,
    isFinalizeSheetOpen,
    pendingUndo,
    ...operations,
  };
}
