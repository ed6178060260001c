import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { z } from 'zod';
import { persistentStore, subscribeToOtherWindows, unfinishedWorkPrefix } from '../platform/key-value-store';

export interface UnsavedForm<Form> {
  form: Form;
  change: (changes: Partial<Form> | ((form: Form) => Partial<Form>)) => void;
  /** Once it is saved or given up. */
  forget: () => void;
}

/**
 * Twenty typed lines outlive a sheet that was swept away by mistake and an app that is killed: kept with every letter,
 * the form opens again as it was. A save that ends after its screen was left still empties it, or it would be saved twice.
 */
export function useUnsavedForm<Form extends object>(
  /** Null for a form that is not kept. */
  name: string | null,
  schema: z.ZodType<Form>,
  start: () => Form,
  /** Nothing is kept of a form in which nothing was typed. */
  isBegun: (form: Form) => boolean = () => true,
): UnsavedForm<Form> {
  const storageKey = name && `${unfinishedWorkPrefix}${name}`;
  const [form, setForm] = useState(() => (storageKey && readUnsavedForm(storageKey, schema)) || start());
  // A sheet over the form may change it between two renders.
  const latest = useRef(form);

  // Two windows show one form: what one of them has saved, the other must not save again.
  const followOtherWindow = useEffectEvent((key: string | null) => {
    if (storageKey === null || (key !== storageKey && key !== null)) return;
    latest.current = readUnsavedForm(storageKey, schema) ?? start();
    setForm(latest.current);
  });
  useEffect(() => subscribeToOtherWindows((key) => followOtherWindow(key)), []);

  function forget() {
    if (storageKey) persistentStore.remove(storageKey);
  }

  return {
    form,
    change(changes) {
      const current = latest.current;
      latest.current = { ...current, ...(typeof changes === 'function' ? changes(current) : changes) };
      if (!isBegun(latest.current)) forget();
      else if (storageKey) persistentStore.write(storageKey, JSON.stringify(latest.current));
      setForm(latest.current);
    },
    forget,
  };
}

function readUnsavedForm<Form>(storageKey: string, schema: z.ZodType<Form>): Form | null {
  try {
    return schema.parse(JSON.parse(persistentStore.read(storageKey) ?? 'null'));
  } catch {
    return null;
  }
}
