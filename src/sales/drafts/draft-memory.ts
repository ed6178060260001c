import { z } from 'zod';
import { paymentMethodSchema } from '../../domain/records/payments';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { persistentStore, cartChoicesKey as storageKey } from '../../platform/key-value-store';

const maxDrafts = 50;

const checkoutEntriesSchema = z.object({
  paymentMode: z.enum(['full', 'partial', 'debt']),
  partialAmountText: z.string(),
  discountText: z.string(),
  paymentMethod: paymentMethodSchema,
  returnResolution: z.enum(['cash', 'debt-offset']),
  refundMethod: paymentMethodSchema,
  transferRecipient: z.string(),
  additionalDebtText: z.string(),
});

/** What the seller has typed and chosen at the checkout, as it stands in the fields. */
export type CheckoutEntries = z.infer<typeof checkoutEntriesSchema>;

const draftMemorySchema = z.object({
  /** Left out of the sale while it is a retail one. */
  setAsideCustomerId: z.string().optional(),
  /** What was entered at the checkout, and for whom. */
  checkout: z.object({ customerId: z.string().nullable(), entries: checkoutEntriesSchema }).optional(),
});

export type DraftMemory = z.infer<typeof draftMemorySchema>;

/**
 * What was chosen for an open draft and has no place in its record. It outlives a screen that is left and an app that
 * is killed: a sale on debt must not be booked as paid because of a phone call.
 */
export function readDraftMemory(draftId: string): DraftMemory {
  return draftMemorySchema.safeParse(readAll().get(draftId)).data ?? {};
}

export function rememberOfDraft(draftId: string, changes: DraftMemory): void {
  const drafts = readAll();
  const memory = { ...readDraftMemory(draftId), ...changes };
  drafts.delete(draftId);
  drafts.set(draftId, memory);
  writeAll(drafts);
}

/** It is sold or closed: what is remembered of those that still wait must not make room for it. */
export function forgetDraft(draftId: string): void {
  const drafts = readAll();
  if (drafts.delete(draftId)) writeAll(drafts);
}

/**
 * As long as the cart and its customer are the same, its checkout opens with what was entered. What was entered for
 * nobody yet counts for whoever is chosen then: the checkout itself sends back for a customer.
 */
export function readCheckoutEntries({ id, customerId }: SaleDraft): CheckoutEntries | undefined {
  const { checkout } = readDraftMemory(id);
  const isMeant = checkout?.customerId === null || checkout?.customerId === customerId;
  return isMeant ? checkout?.entries : undefined;
}

export function keepCheckoutEntries({ id, customerId }: SaleDraft, entries: CheckoutEntries): void {
  rememberOfDraft(id, { checkout: { customerId, entries } });
}

function writeAll(drafts: Map<string, unknown>): void {
  persistentStore.write(storageKey, JSON.stringify(Object.fromEntries([...drafts].slice(-maxDrafts))));
}

function readAll(): Map<string, unknown> {
  try {
    const stored: unknown = JSON.parse(persistentStore.read(storageKey) ?? '{}');
    return new Map(typeof stored === 'object' && stored !== null ? Object.entries(stored) : []);
  } catch {
    return new Map();
  }
}
