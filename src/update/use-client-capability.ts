import { useEffect, useState } from 'react';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { askClientCapability, type ClientCapabilityAnswer } from './client-capabilities';

export type ClientCapability = 'checking' | ClientCapabilityAnswer['status'];

/** Asked once for each visit of a screen; the command behind what it opens asks again. */
export function useClientCapability(requiredVersionCode: number): ClientCapability {
  const [capability, setCapability] = useState<ClientCapability>(() =>
    isRemoteSyncEnabled() ? 'checking' : 'ready',
  );
  useEffect(() => {
    let isLeft = false;
    void askClientCapability(requiredVersionCode).then(({ status }) => {
      if (!isLeft) setCapability(status);
    });
    return () => {
      isLeft = true;
    };
  }, [requiredVersionCode]);
  return capability;
}
