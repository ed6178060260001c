import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { z } from 'zod';
import { StorageFullError } from '../platform/full-storage';
import {
  cartChoicesKey,
  persistentStore,
  subscribeToOtherWindows,
  tellThisWindow,
  unfinishedWorkPrefix,
} from '../platform/key-value-store';

export interface UnsavedForm<Form> {
  form: Form;
  change: (changes: Partial<Form> | ((form: Form) => Partial<Form>)) => void;
  /** Once it is saved or given up. What waits behind it takes its place. */
  forget: () => void;
}

export interface FormPlace {
  /** As for `useUnsavedForm`. */
  name: string;
  /** The address of the screen that opens it. */
  path: string;
  /** It can only be opened while no other refused command holds on to these. */
  recordIds: readonly string[];
  /** Those that only wait for an edit to be saved let it be opened. */
  isEdit?: boolean;
}

/** What was saved and then refused, as its form had it. */
export interface ReturnedForm extends FormPlace {
  form: object;
}

const storageKeyOf = (name: string) => `${unfinishedWorkPrefix}${name}`;
const waitingKeyOf = (storageKey: string) => `${storageKey}:waiting`;
const returnedKeyOf = (storageKey: string) => `${storageKey}:returned`;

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
  const storageKey = name && storageKeyOf(name);
  const [form, setForm] = useState(() => (storageKey && readUnsavedForm(storageKey, schema)) || start());
  // A sheet over the form may change it between two renders.
  const latest = useRef(form);
  const readStored = () => storageKey && persistentStore.read(storageKey);
  const [seen] = useState(() => ({ stored: readStored() }));

  function show(next: Form) {
    latest.current = next;
    seen.stored = readStored();
    setForm(next);
  }

  // Two windows show one form: what one of them has saved, the other must not save again.
  const follow = useEffectEvent((key: string | null) => {
    if (storageKey === null || (key !== storageKey && key !== null)) return;
    // A page that wakes only hears that anything may have changed. What found no room in the storage stands here alone.
    if (key === null && readStored() === seen.stored) return;
    show(readUnsavedForm(storageKey, schema) ?? start());
  });
  useEffect(() => subscribeToOtherWindows((key) => follow(key)), []);

  return {
    form,
    change(changes) {
      const current = latest.current;
      const next = { ...current, ...(typeof changes === 'function' ? changes(current) : changes) };
      if (storageKey && isBegun(next)) persistentStore.write(storageKey, JSON.stringify(next));
      else if (storageKey) removeForm(storageKey);
      show(next);
    },
    forget() {
      if (storageKey === null) return;
      removeForm(storageKey);
      const next = readUnsavedForm(storageKey, schema);
      if (next) show(next);
    },
  };
}

/** It stands in its form again. What was begun there meanwhile waits behind it. */
export function returnToForm({ name, form }: ReturnedForm): void {
  const storageKey = storageKeyOf(name);
  const begun = persistentStore.read(storageKey);
  const isStored =
    (begun === null || writeWaitingForms(storageKey, [begun, ...readWaitingForms(storageKey)])) &&
    persistentStore.write(storageKey, JSON.stringify(form));
  if (!isStored) throw new StorageFullError();
  persistentStore.write(returnedKeyOf(storageKey), '1');
  tellThisWindow(storageKey);
}

/** Something stands there that the server has refused; where the form is for many records, with this one in it. */
export function isReturnedForm(name: string, recordId = ''): boolean {
  const key = storageKeyOf(name);
  if (persistentStore.read(returnedKeyOf(key)) === null) return false;
  return persistentStore.readAllUnder(key).some(([, form]) => form.includes(recordId));
}

/** They exist on this phone only, and go with whoever signs out. */
export function hasUnsavedForms(): boolean {
  return persistentStore.readAllUnder(unfinishedWorkPrefix).some(([key]) => key !== cartChoicesKey);
}

function removeForm(storageKey: string): void {
  persistentStore.remove(storageKey);
  if (readWaitingForms(storageKey).length === 0) persistentStore.remove(returnedKeyOf(storageKey));
}

function readUnsavedForm<Form>(storageKey: string, schema: z.ZodType<Form>): Form | null {
  try {
    return schema.parse(
      JSON.parse(persistentStore.read(storageKey) ?? takeWaitingForm(storageKey) ?? 'null'),
    );
  } catch {
    return null;
  }
}

function takeWaitingForm(storageKey: string): string | null {
  const [next, ...others] = readWaitingForms(storageKey);
  if (next === undefined) return null;
  persistentStore.write(storageKey, next);
  writeWaitingForms(storageKey, others);
  return next;
}

const waitingFormsSchema = z.array(z.string());

function readWaitingForms(storageKey: string): string[] {
  return waitingFormsSchema.parse(JSON.parse(persistentStore.read(waitingKeyOf(storageKey)) ?? '[]'));
}

function writeWaitingForms(storageKey: string, forms: readonly string[]): boolean {
  const key = waitingKeyOf(storageKey);
  return forms.length === 0 ? persistentStore.remove(key) : persistentStore.write(key, JSON.stringify(forms));
}
