import { useEffect, useState } from 'react';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { askClientCapability, supplierPaymentReversalMinVersion } from '../../update/client-capabilities';

/** Whether payments can be taken back: not before every phone of the business can read what that writes. */
export function useSupplierReversalReadiness(): boolean {
  const [isReady, setReady] = useState(() => !isRemoteSyncEnabled());
  useEffect(() => {
    let isLeft = false;
    void askClientCapability(supplierPaymentReversalMinVersion).then(({ status }) => {
      if (!isLeft) setReady(status === 'ready');
    });
    return () => {
      isLeft = true;
    };
  }, []);
  return isReady;
}
