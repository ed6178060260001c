// Whose sale it is, with what he owes: the row that leads to the customer picker.

import { CustomerBalancePill } from '../../customers/balances/CustomerBalancePill';
import { CustomerAvatar } from '../../customers/photos/CustomerAvatar';
import { keepDigitGroupsTogether } from '../../domain/format/money';
import { IconButton } from '../../ui/IconButton';
import { CloseIcon } from '../../ui/icons';
import { ButtonRow } from '../../ui/ListRow';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';
import type { SelectedCustomer } from '../view-model/view-model-types';

export interface SaleCustomerCardProps {
  /**
   * Null while nobody is chosen: the row then offers to select a customer, and there is no button
   * to remove one.
   */
  customer: SelectedCustomer | null;
  /** Null for a user who may not see what customers owe. */
  balanceLabel: string | null;
  /**
   * Serves both for the first choice and for a change of customer; just the spoken label differs.
   */
  onOpen: () => void;
  onRemove: () => void;
}

/**
 * Shows what it is given and reports two wishes: open the picker or take the customer off. The
 * visibility of the debt hangs on balanceLabel alone, since the customer object carries its
 * outstandingBalance either way.
 */
export function SaleCustomerCard({ customer, balanceLabel, onOpen, onRemove }: SaleCustomerCardProps) {
  const t = useText(translateSalesText);
  // The aria-label replaces the row's own content for a screen reader, so name and balance have to
  // be repeated in it. A null balance is dropped by the filter: "change, name" instead of "change,
  // name, balance". With no customer the balance isn't read out at all.
  const label = customer
    ? [t('sales.customerCard.action.change'), customer.name, balanceLabel].filter(Boolean).join(', ')
    : t('sales.customerCard.action.select');
  // The remove button stands beside the row and not inside it: a button may not hold another
  // button, and a tap on the cross would otherwise also reach onOpen. The subtitle comes as one
  // string and is cut at its bars: "Shop | 123 45" gives two parts that can wrap separately, each
  // with its digits kept together.
  return (
    <div className="flex items-center">
      <ButtonRow
        data-tour="mobile-sale-customer"
        aria-label={label}
        onClick={onOpen}
        className="min-w-0 flex-1 items-center!"
      >
        <span className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
          <span className="text-ink-muted">{t('sales.customerCard.label')}</span>
          {customer ? (
            <span className="flex min-w-0 flex-[1_1_10rem] items-center justify-end gap-2.5">
              <CustomerAvatar customerId={customer.id} photoId={customer.photoId} name={customer.name} />
              <span className="min-w-0 wrap-anywhere">
                <span className="block font-semibold">{customer.name}</span>
                {customer.subtitle && (
                  // Where shop and phone don't fit side by side, no bar is left hanging between them.
                  <span className="flex flex-wrap gap-x-2 text-small text-ink-muted">
                    {customer.subtitle.split(' | ').map((part) => (
                      <span key={part}>{keepDigitGroupsTogether(part)}</span>
                    ))}
                  </span>
                )}
                {balanceLabel !== null && (
                  <CustomerBalancePill compact balance={customer.outstandingBalance} label={balanceLabel} />
                )}
              </span>
            </span>
          ) : (
            <span className="text-ink-muted">{t('sales.customerCard.none')}</span>
          )}
        </span>
      </ButtonRow>
      {customer && (
        <IconButton
          label={t('sales.customerCard.action.remove', { customer: customer.name })}
          onClick={onRemove}
          className="mr-1 -ml-2 text-ink-muted"
        >
          <CloseIcon className="size-5" />
        </IconButton>
      )}
    </div>
  );
}
