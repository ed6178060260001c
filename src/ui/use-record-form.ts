import { useState } from 'react';

export interface RecordForm<Fields> {
  fields: Fields;
  /** As the form opened them: its mutator gets them beside what was typed, as `opened`. */
  opened: Fields;
  change: (changes: Partial<Fields>) => void;
}

/** The fields of a form over a record. What becomes of the record meanwhile does not touch them. */
export function useRecordForm<Fields extends object>(start: () => Fields): RecordForm<Fields> {
  const [opened] = useState(start);
  const [fields, setFields] = useState(opened);
  return {
    fields,
    opened,
    change: (changes) => setFields((current) => ({ ...current, ...changes })),
  };
}
