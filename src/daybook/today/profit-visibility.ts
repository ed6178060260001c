import { useState } from 'react';
import { persistentStore } from '../../platform/key-value-store';

/** Others look over the owner's shoulder: his profit stays hidden until he asks for it, on this phone. */
const profitVisibleKey = 'quillet:today-profit-visible';

export function useProfitVisibility() {
  const [isVisible, setVisible] = useState(() => persistentStore.read(profitVisibleKey) === '1');
  function toggle() {
    if (isVisible) persistentStore.remove(profitVisibleKey);
    else persistentStore.write(profitVisibleKey, '1');
    setVisible(!isVisible);
  }
  return { isVisible, toggle };
}
