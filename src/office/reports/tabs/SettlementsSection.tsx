import { useId, useState } from 'react';
import type { SettlementCustomerRow } from '../../../accounting/report/report-rows';
import { sumSafeIntegers } from '../../../domain/format/integers';
import { formatMoneyAmount, sumMoneyAmounts } from '../../../domain/format/money';
import { formatCount, formatNumber } from '../../../domain/format/numbers';
import { Band } from '../../../ui/Band';
import { ButtonRow, ListRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useText } from '../../../ui/use-text';
import { customerUnitForms, hiddenCustomerUnitForms, operationUnitForms } from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';
import { ShowMoreButton } from './ShowMoreButton';

const settlementCustomersShownFirst = 6;

export function SettlementsSection({ rows }: { rows: readonly SettlementCustomerRow[] }) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const listId = useId();
  const [isExpanded, setExpanded] = useState(false);
  const paymentCount = sumSafeIntegers(
    rows.map((row) => row.paymentCount),
    'Debt settlement payment count',
  );
  const hiddenCount = rows.length - settlementCustomersShownFirst;
  return (
    <Band
      headingLevel={3}
      title={t('mobileReports.settlements.title', { count: formatNumber(paymentCount, locale) })}
      caption={t('mobileReports.settlements.description')}
    >
      {rows.length === 0 ? (
        <p className="px-4 pb-4 text-ink-muted">{t('mobileReports.settlements.empty')}</p>
      ) : (
        <>
          <div className="bg-success-tint px-4 py-3">
            <div className="flex flex-wrap justify-between gap-x-3 text-small text-success">
              <span>{t('mobileReports.settlements.total')}</span>
              <span className="ml-auto">
                {formatCount(rows.length, locale, customerUnitForms)} ·{' '}
                {formatCount(paymentCount, locale, operationUnitForms)}
              </span>
            </div>
            <Money size="title" tone="in">
              {formatMoneyAmount(sumMoneyAmounts(rows.map((row) => row.amountTotal)), locale)}
            </Money>
          </div>
          <ul
            id={listId}
            aria-label={t('mobileReports.settlements.listAria')}
            className="divide-y divide-line"
          >
            {rows.slice(0, isExpanded ? undefined : settlementCustomersShownFirst).map((row) => (
              <li key={row.customerId}>
                <PayingCustomer customer={row} />
              </li>
            ))}
          </ul>
          {hiddenCount > 0 && (
            <ShowMoreButton
              isExpanded={isExpanded}
              controls={listId}
              onToggle={() => setExpanded(!isExpanded)}
            >
              {isExpanded
                ? t('mobileReports.settlements.showLess')
                : t('mobileReports.settlements.showMore', {
                    count: formatCount(hiddenCount, locale, hiddenCustomerUnitForms),
                  })}
            </ShowMoreButton>
          )}
        </>
      )}
    </Band>
  );
}

function PayingCustomer({ customer }: { customer: SettlementCustomerRow }) {
  const [isOpen, setOpen] = useState(false);
  const paymentsId = useId();
  return (
    <>
      <ButtonRow
        chevron="down"
        aria-expanded={isOpen}
        aria-controls={isOpen ? paymentsId : undefined}
        onClick={() => setOpen(!isOpen)}
      >
        <RowLine end={<Money tone="in">{customer.amountLabel}</Money>}>{customer.customerName}</RowLine>
        <RowLine quiet>{customer.paymentCountLabel}</RowLine>
      </ButtonRow>
      {isOpen && (
        <ul id={paymentsId} className="animate-item-in divide-y divide-line border-t border-line bg-sunken">
          {customer.payments.map((payment) => (
            <li key={payment.paymentId}>
              <ListRow className="pr-9.5!">
                <RowLine quiet end={<Money tone="in">{payment.amountLabel}</Money>}>
                  {payment.dayLabel} · {payment.timeLabel}
                  <span className="block">{payment.methodLabel}</span>
                </RowLine>
              </ListRow>
            </li>
          ))}
        </ul>
      )}
    </>
  );
}
