import { z } from 'zod';
import { type UnsavedForm, useUnsavedForm } from './use-unsaved-form';

/** What somebody had typed over a record before the server refused it, and what he had typed it over. Empty for none. */
export interface RefusedEdit<Fields> {
  typed?: Fields;
  opened?: Fields;
}

export function useRefusedEdit<Fields>(
  /** Null where nothing is edited. */
  name: string | null,
): UnsavedForm<RefusedEdit<Fields>> {
  return useUnsavedForm<RefusedEdit<Fields>>(
    name,
    z.object({ typed: z.custom<Fields>(), opened: z.custom<Fields>() }).partial(),
    () => ({}),
  );
}
