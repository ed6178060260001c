import { useState } from 'react';

export interface TypedName {
  text: string;
  isChanged: boolean;
  type: (text: string) => void;
  save: () => Promise<void>;
}

/** The name as it is stored by now, until somebody types another one here. */
export function useTypedName(label: string, rename: (name: string) => Promise<boolean>): TypedName {
  const [typed, setTyped] = useState<string | null>(null);
  /** Is on its way into the list. */
  const [savedName, setSavedName] = useState<string | null>(null);
  if (savedName === label) {
    setSavedName(null);
    setTyped(null);
  }
  const text = typed ?? label;
  const name = text.trim();
  const isChanged = name !== label && name !== savedName;
  return {
    text,
    isChanged,
    type(next) {
      setTyped(next);
      setSavedName(null);
    },
    async save() {
      if (typed === null || !isChanged) return;
      setSavedName(name);
      if (name && (await rename(name))) return;
      setSavedName((now) => (now === name ? null : now));
      setTyped((now) => (now === typed ? null : now));
    },
  };
}
