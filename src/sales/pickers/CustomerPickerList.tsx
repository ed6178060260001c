/*
 * Draws the searchable customer list of the sale: a search field, then a loading state, an empty
 * state or the rows grouped under letters. The query is kept in the sheet state and the rows come
 * ready from the view model, so nothing is filtered here. A tap on a row stores the customer in
 * the draft through setDraftCustomer, and that row is shown as chosen and busy until the store has
 * answered. The mouse press on a row is kept from taking the focus away from the search field.
 */
import { Users } from 'lucide-react';
import { type MouseEvent, useMemo, useState } from 'react';
import { CustomerBalancePill } from '../../customers/balances/CustomerBalancePill';
import type { CustomerPickerRow } from '../../customers/balances/customer-picker-rows';
import { CustomerAvatar } from '../../customers/photos/CustomerAvatar';
import type { RoleCapabilities } from '../../session/roles';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { ButtonRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { ListLoadingState } from '../../ui/loading';
import { PickerSearch } from '../../ui/PickerSearch';
import { useSingleRun } from '../../ui/use-single-run';
import { VirtualRows } from '../../ui/VirtualRows';
import type { SalePageSheetState } from '../screen/use-sale-page-sheet-state';
import { translateSalesText } from '../texts/sales-texts';
import type { SalePageData } from '../view-model/use-sale-page-data';
import { groupCustomersByInitial } from './customer-groups';
import type { DraftCustomer } from './use-draft-customer';

export interface CustomerPickerListProps {
  customer: DraftCustomer;
  /**
   * Holds the query outside this list, so it survives the switch to the create form and can be
   * handed on as the start of a new customer.
   */
  sheets: SalePageSheetState;
  data: SalePageData;
  capabilities: RoleCapabilities;
}

/**
 * Estimates for rows and letter headings, used by the virtual list. A long name or a wrapped
 * balance can make the real row taller.
 */
const rowHeight = 64;
const headingHeight = 32;

export function CustomerPickerList({ customer, sheets, data, capabilities }: CustomerPickerListProps) {
  // An empty array before the data is ready means nothing yet; that is why the loading and the
  // empty state both look at isReady first.
  const { isCustomerPickerReady: isReady, viewModel } = data;
  const { customerPickerRows: rows, selectedCustomer } = viewModel;
  const { customerQuery: query } = sheets;
  const { locale } = useLocale();
  // The row tapped last, while its customer is being stored. It goes before the stored selection,
  // so the mark moves at the tap and not after the write.
  const [pendingId, setPendingId] = useState<string | null>(null);
  const { run } = useSingleRun();
  // Spaces alone don't count as a search. The trimmed text is also the list's resetKey, so a
  // trailing space doesn't reset it, while startCreate gets the query as typed.
  const searched = query.trim();
  const isSearching = searched !== '';
  // One flat list of letters and customers, so that any part of it can be drawn alone.
  const entries = useMemo<readonly (string | CustomerPickerRow)[]>(
    () =>
      groupCustomersByInitial(rows, locale, isSearching).flatMap<string | CustomerPickerRow>(
        ({ label, rows: members }) => (label === '' ? members : [label, ...members]),
      ),
    [rows, locale, isSearching],
  );

  // Stores the choice; the row buttons call it with the customer's id.
  const select = (customerId: string) =>
    run(async () => {
      setPendingId(customerId);
      try {
        await customer.setDraftCustomer(customerId);
      } finally {
        // Runs after a failure too: the mark then falls back to the customer who is really
        // selected, and no row is left busy.
        setPendingId(null);
      }
    });

  // In the flat list a string is a letter heading and an object is a customer, and key, height and
  // drawing are chosen by that. A group labelled "A" with two members becomes "A", first, second;
  // a group with an empty label adds its members without a heading. The heading's text is its key,
  // so one letter may head just one group. When a search finds nobody, the empty state offers to
  // create a customer from it.
  return (
    <>
      <PickerSearch
        label={translateSalesText(locale, 'sales.customerPicker.search.label')}
        placeholder={translateSalesText(locale, 'sales.customerPicker.search.placeholder')}
        value={query}
        onChange={sheets.changeCustomerQuery}
      />
      {!isReady && <ListLoadingState title={translateSalesText(locale, 'sales.customerPicker.loading')} />}
      {isReady && rows.length === 0 && (
        <EmptyState
          icon={<Users className="size-7" />}
          title={
            isSearching
              ? translateSalesText(locale, 'sales.customerPicker.empty.named', { query: searched })
              : translateSalesText(locale, 'sales.customerPicker.empty.none')
          }
          action={
            isSearching && (
              <Button compact onClick={() => customer.startCreate(query)}>
                {translateSalesText(locale, 'sales.customerPicker.action.createFromSearch')}
              </Button>
            )
          }
        />
      )}
      {isReady && (
        <VirtualRows
          items={entries}
          keyOf={(entry) => (typeof entry === 'string' ? entry : entry.id)}
          estimateHeight={(entry) => (typeof entry === 'string' ? headingHeight : rowHeight)}
          resetKey={searched}
        >
          {(entry) =>
            typeof entry === 'string' ? (
              <h3 className="bg-page px-4 py-1.5 text-small font-medium text-ink-muted">{entry}</h3>
            ) : (
              <CustomerRowButton
                row={entry}
                isSelected={entry.id === (pendingId ?? selectedCustomer?.id)}
                isPending={entry.id === pendingId}
                showsBalance={capabilities.canViewCustomerBalances}
                onSelect={select}
              />
            )
          }
        </VirtualRows>
      )}
    </>
  );
}

/** Else the press takes the focus from the search field and the keyboard moves the row from under the thumb. */
function keepFocusOnPress(event: MouseEvent) {
  // Cancels the shift of focus alone: the click still follows, so the row is selected as usual.
  event.preventDefault();
}

/**
 * One customer as a button, with avatar, name, subtitle and, where allowed, the balance.
 */
function CustomerRowButton({
  row,
  isSelected,
  isPending,
  showsBalance,
  onSelect,
}: {
  row: CustomerPickerRow;
  /**
   * Also true for the pending row, before the draft has the customer.
   */
  isSelected: boolean;
  isPending: boolean;
  /**
   * Governs both the visible pill and the spoken label, so a user without the right doesn't hear
   * the balance either.
   */
  showsBalance: boolean;
  onSelect: (customerId: string) => void;
}) {
  const { locale } = useLocale();
  const name = translateSalesText(locale, 'sales.customerPicker.action.select', { customer: row.name });
  // The label covers the row's content for a screen reader, hence the balance is added to it by
  // hand. Undefined leaves aria-busy out altogether instead of writing "false".
  return (
    <ButtonRow
      chosen={isSelected}
      aria-label={showsBalance ? `${name}, ${row.outstandingLabel}` : name}
      aria-busy={isPending || undefined}
      onMouseDown={keepFocusOnPress}
      onClick={() => onSelect(row.id)}
      className="border-b border-line"
    >
      <span className="flex items-start gap-3">
        <CustomerAvatar customerId={row.id} photoId={row.photoId} name={row.name} />
        <span className="min-w-0 flex-1">
          <span className="block font-semibold wrap-anywhere">{row.name}</span>
          <span className="mt-0.5 flex min-h-6 flex-wrap items-center gap-x-3 gap-y-1 text-small text-ink-muted wrap-anywhere">
            {row.subtitle}
            {showsBalance && (
              <span className="ml-auto">
                <CustomerBalancePill balance={row.outstandingBalance} label={row.outstandingLabel} />
              </span>
            )}
          </span>
        </span>
      </span>
    </ButtonRow>
  );
}
