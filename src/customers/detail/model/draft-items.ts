import { formatCount } from '../../../domain/format/numbers';
import type { SaleDraft } from '../../../domain/records/sale-drafts';
import { type CustomerBooks, isOtherStoreRecord, storeLabelOf } from './customer-books';
import { lineCountForms } from './record-texts';
import { saleLineDetailRows, storeFact } from './sale-details';
import { type CustomerTimelineItem, noActions, presentFacts, type TimelineDetails } from './timeline-item';

/** The customer's open carts, the last changed one first. */
export function openDraftsOf({ drafts }: CustomerBooks): SaleDraft[] {
  return drafts
    .filter(({ status }) => status === 'draft')
    .sort((left, right) => right.updatedAt - left.updatedAt);
}

export function draftTimelineItem(draft: SaleDraft, books: CustomerBooks): CustomerTimelineItem {
  return {
    id: `draft:${draft.id}`,
    sourceId: draft.id,
    sourceType: 'draft',
    eventKind: 'draft',
    category: 'draft',
    storeLabel: storeLabelOf(draft, books),
    isOtherStore: isOtherStoreRecord(draft, books),
    occurredAt: draft.updatedAt,
    dayKey: draft.dayKey,
    title: books.t('customers.selector.draftChanged'),
    subtitle: books.t('customers.selector.draftNoEffect'),
    amountValue: draft.total,
    isPendingSync: false,
    balanceSnapshot: null,
    isDebtEntry: false,
  };
}

export function draftTimelineDetails(draft: SaleDraft, books: CustomerBooks): TimelineDetails {
  const { t, money, locale } = books;
  return {
    ...noActions,
    lines: saleLineDetailRows(draft.lines, new Map(), books),
    facts: presentFacts([
      storeFact(draft, books),
      [t('customers.selector.status'), t('customers.selector.draft')],
      [t('customers.selector.amount'), money(draft.total)],
      [t('customers.selector.lines'), formatCount(draft.lines.length, locale, lineCountForms)],
    ]),
    note: draft.note,
  };
}
