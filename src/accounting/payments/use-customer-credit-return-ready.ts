import { useEffect, useState } from 'react';
import { checkCustomerCreditReturnReady, isCustomerCreditReturnKnownReady } from './customer-credit-gate';

/** Asks once per opened screen; until the answer is there, returns leave no credit. */
export function useCustomerCreditReturnReady(): boolean {
  const [isReady, setReady] = useState(isCustomerCreditReturnKnownReady);
  useEffect(() => {
    if (isReady) return;
    let isShown = true;
    void checkCustomerCreditReturnReady().then((answer) => {
      if (isShown) setReady(answer);
    });
    return () => {
      isShown = false;
    };
  }, [isReady]);
  return isReady;
}
