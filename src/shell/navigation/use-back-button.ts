import { useEffect, useEffectEvent } from 'react';
import { subscribeToBackButton } from '../../platform/native-shell';

/** Android's own button. Without anybody listening it would walk through the history of screens that are not shown. */
export function useBackButton(onPress: () => void, isListening = true): void {
  const press = useEffectEvent(onPress);
  useEffect(() => (isListening ? subscribeToBackButton(() => press()) : undefined), [isListening]);
}
