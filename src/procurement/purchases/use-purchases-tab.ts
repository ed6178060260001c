// Which part of the purchases is open. It stands in the address, so a link can lead there.
import { useState } from 'react';
import { useSearchParams } from 'react-router';

export const purchasesSections = ['receiving', 'purchases', 'cargo', 'suppliers'] as const;
export type PurchasesSection = (typeof purchasesSections)[number];
export type PurchasesTab = PurchasesSection | 'reports';

export interface PurchasesTabChoice {
  tab: PurchasesTab;
  openSection: (section: PurchasesSection) => void;
  /** Closing the report leads back to the section that it was opened from. */
  toggleReport: () => void;
}

export function usePurchasesTab(): PurchasesTabChoice {
  const [search, setSearch] = useSearchParams();
  const [tab, setTab] = useState<PurchasesTab>(() => purchasesTabOf(search.get('tab')));
  const [lastSection, setLastSection] = useState<PurchasesSection>('receiving');

  function show(next: PurchasesTab) {
    setTab(next);
    setSearch(
      (parameters) => {
        if (next === 'receiving') parameters.delete('tab');
        else parameters.set('tab', next);
        return parameters;
      },
      { replace: true, preventScrollReset: true },
    );
  }

  return {
    tab,
    openSection(section) {
      setLastSection(section);
      show(section);
    },
    toggleReport() {
      if (tab === 'reports') {
        show(lastSection);
        return;
      }
      setLastSection(tab);
      show('reports');
    },
  };
}

export function purchasesTabOf(parameter: string | null): PurchasesSection {
  return purchasesSections.find((section) => section === parameter) ?? 'receiving';
}
