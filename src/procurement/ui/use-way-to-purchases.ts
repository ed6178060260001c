import { useLayoutEffect } from 'react';
import { type Location, useLocation, useNavigate } from 'react-router';

/** The purchases screen as it was looked at last. */
let open = { search: '', visit: '' };

/** Names this visit of the purchases; the way back to them carries it along. */
export function usePurchasesVisit(): string {
  const { key, state }: Location<{ purchasesVisit?: string } | null> = useLocation();
  return state?.purchasesVisit ?? key;
}

/** Who taps on quickly has left before the address has followed him to the section, so that is remembered itself. */
export function useRememberedSection(tab: string, visit: string): void {
  useLayoutEffect(() => {
    open = { search: `?tab=${tab}`, visit };
  }, [tab, visit]);
}

/** To the section that was open last; from there nothing leads back into what was looked at. */
export function useWayToPurchases(): () => void {
  const navigate = useNavigate();
  return () =>
    void navigate(
      { pathname: '/purchases', search: open.search },
      { replace: true, state: { purchasesVisit: open.visit } },
    );
}
