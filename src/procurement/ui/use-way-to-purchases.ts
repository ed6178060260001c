import { useEffect } from 'react';
import { useNavigate } from 'react-router';

let openSection = '';

export function useRememberedSection(search: string): void {
  useEffect(() => {
    openSection = search;
  }, [search]);
}

/** To the section that was open last; from there nothing leads back into what was looked at. */
export function useWayToPurchases(): () => void {
  const navigate = useNavigate();
  return () => void navigate({ pathname: '/purchases', search: openSection }, { replace: true });
}
