import { useEffect } from 'react';
import { type Location, useLocation, useNavigate } from 'react-router';

/** The purchases screen as it was looked at last. */
let open = { search: '', visit: '' };

/** Names this visit of the purchases; the way back to them carries it along. */
export function usePurchasesVisit(): string {
  const { search, key, state }: Location<{ purchasesVisit?: string } | null> = useLocation();
  const visit = state?.purchasesVisit ?? key;
  useEffect(() => {
    open = { search, visit };
  }, [search, visit]);
  return visit;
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
