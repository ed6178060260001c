import { useEffect, useState } from 'react';
import { useOptionalSyncContext } from '../../session/SyncProvider';
import type { ClientCapability } from '../../update/use-client-capability';
import { askCustomerCreditReturn, isCustomerCreditReturnKnownReady } from './customer-credit-gate';

/** Until the answer is there, returns leave no credit. */
export function useCustomerCreditReturnReady(): boolean {
  return useCustomerCreditReturn() === 'ready';
}

/** Asked once per opened screen, and again whenever the phone has reached the server but still has no answer. */
export function useCustomerCreditReturn(): ClientCapability {
  const lastSyncAt = useOptionalSyncContext()?.syncState?.lastSyncAt;
  const [capability, setCapability] = useState<ClientCapability>(() =>
    isCustomerCreditReturnKnownReady() ? 'ready' : 'checking',
  );
  const isAnswered = capability === 'ready' || capability === 'update-required';
  // biome-ignore lint/correctness/useExhaustiveDependencies: each contact with the server is a new chance.
  useEffect(() => {
    if (isAnswered) return;
    let isShown = true;
    void askCustomerCreditReturn().then((answer) => {
      if (isShown) setCapability(answer);
    });
    return () => {
      isShown = false;
    };
  }, [isAnswered, lastSyncAt]);
  return capability;
}
