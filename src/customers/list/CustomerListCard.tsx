// One customer of the list: how to reach him, what he owes, and what he did last.
import { type MouseEvent, memo } from 'react';
import { Link } from 'react-router';
import { formatDate, formatTime } from '../../domain/format/dates';
import { formatCount } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { Badge } from '../../ui/Badge';
import { ChevronRightIcon } from '../../ui/icons';
import { customerBalanceLabel } from '../balances/balance-labels';
import { debtSaleCountForms, draftCountForms, saleCountForms } from '../balances/balance-texts';
import { CustomerBalancePill } from '../balances/CustomerBalancePill';
import type { CustomerListRow } from '../balances/customer-list-rows';
import { phoneHref } from '../phone-href';
import { CustomerAvatar } from '../photos/CustomerAvatar';
import { translateCustomerListText } from './customer-list-texts';

interface CustomerListCardProps {
  row: CustomerListRow;
  returnState: object;
  onOpen: (event: MouseEvent) => void;
  locale: UiLocale;
}

/** The whole card leads to the customer; only his phone, which lies over it, can be tapped by itself. */
export const CustomerListCard = memo(function CustomerListCard({
  row,
  returnState,
  onOpen,
  locale,
}: CustomerListCardProps) {
  const { id, name, shopName, phone, photoId, outstandingBalance } = row;
  const balance = customerBalanceLabel(outstandingBalance, locale);
  const detail = [name, shopName, phone, balance].filter(Boolean).join(', ');
  return (
    <div className="relative flex gap-3 border-b border-line px-4 py-2 transition-colors has-[[data-card]:active]:bg-sunken">
      <CustomerAvatar customerId={id} photoId={photoId} name={name} />
      <div className="min-w-0 flex-1">
        <div className="flex items-start gap-2">
          <Link
            data-card
            to={`/customers/${id}`}
            state={returnState}
            aria-label={translateCustomerListText(locale, 'customers.card.open', { detail })}
            onClick={onOpen}
            className="focus-inside min-w-0 flex-1 wrap-anywhere after:absolute after:inset-0"
          >
            <span className="font-semibold">{name}</span>
            {shopName && ` · ${shopName}`}
          </Link>
          <ChevronRightIcon className="h-lh w-4.5 text-ink-muted" />
        </div>
        <div className="flex min-h-7 flex-wrap items-center justify-between gap-x-3">
          <CustomerPhoneLine name={name} phone={phone} locale={locale} />
          <span className="ml-auto">
            <CustomerBalancePill balance={outstandingBalance} label={balance} />
          </span>
        </div>
        <p className="text-small text-ink-muted">{activityText(row, locale)}</p>
        <p className="text-small text-ink-muted">{historyText(row, locale)}</p>
        {row.isPendingSync && (
          <Badge small tone="info">
            {translateCustomerListText(locale, 'customers.card.pendingSync')}
          </Badge>
        )}
      </div>
    </div>
  );
});

function CustomerPhoneLine({
  name,
  phone,
  locale,
}: Pick<CustomerListRow, 'name' | 'phone'> & { locale: UiLocale }) {
  if (!phone) {
    return (
      <span className="text-ink-muted">
        {translateCustomerListText(locale, 'customers.card.missingPhone')}
      </span>
    );
  }
  return (
    <a
      href={phoneHref(phone)}
      aria-label={translateCustomerListText(locale, 'customers.card.call', { name, phone })}
      // Its thumb's width reaches down: over it stands the name, and whoever taps that wants no call.
      className="relative z-1 font-medium text-action-ink wrap-anywhere after:absolute after:top-0 after:left-0 after:h-11 after:w-full after:min-w-11"
    >
      {phone}
    </a>
  );
}

function activityText({ hasRecentActivity, recentActivityAt }: CustomerListRow, locale: UiLocale): string {
  const date = formatDate(recentActivityAt, locale);
  return hasRecentActivity
    ? `${date} | ${formatTime(recentActivityAt)}`
    : translateCustomerListText(locale, 'customers.activity.addedCompact', { date });
}

function historyText(row: CustomerListRow, locale: UiLocale): string {
  const { finalizedSalesCount, linkedDraftsCount } = row;
  const facts = [
    finalizedSalesCount === 0
      ? translateCustomerListText(locale, 'customers.card.noSales')
      : formatCount(finalizedSalesCount, locale, saleCountForms),
    linkedDraftsCount > 0 && formatCount(linkedDraftsCount, locale, draftCountForms),
    openBalanceText(row, locale),
  ];
  return facts.filter(Boolean).join(' · ');
}

/** Nothing of a customer with whom all is settled: the badge says it. */
function openBalanceText(
  { openFinalizedSalesCount, outstandingBalance }: CustomerListRow,
  locale: UiLocale,
): string | null {
  if (openFinalizedSalesCount > 0) return formatCount(openFinalizedSalesCount, locale, debtSaleCountForms);
  if (outstandingBalance === 0) return null;
  const key = outstandingBalance > 0 ? 'customers.card.hasDebt' : 'customers.card.hasCredit';
  return translateCustomerListText(locale, key);
}
