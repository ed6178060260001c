/*
 * Shows how the money collected in the period splits over the payment methods, followed by a row
 * that leads to the settlements. The amounts and their labels come ready from the report; only the
 * shares are worked out here, against a total shared by all method rows. The band's note shows the
 * report's own collected total, which can differ from that divisor.
 */
import type { CollectedByMethodRow } from '../../../accounting/report/report-rows';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { formatMoneyAmount, sumMoneyAmounts } from '../../../domain/format/money';
import { formatCount, formatPercentOf } from '../../../domain/format/numbers';
import { Band } from '../../../ui/Band';
import { ButtonRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { ShareBar } from '../../../ui/ShareBar';
import { useText } from '../../../ui/use-text';
import { paymentCountForms } from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';

interface PaymentMethodsSectionProps {
  report: ReportSummary;
  onOpenSettlements: () => void;
}

export function PaymentMethodsSection({ report, onOpenSettlements }: PaymentMethodsSectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const { collectedByMethodRows: rows, collectedTotal, settlementsCollectedTotal } = report;
  // Settlements alone are enough to keep the section: the method list is then empty, but the row
  // leading to them must stay within reach.
  if (rows.length === 0 && settlementsCollectedTotal <= 0) return null;
  // A method that paid out more than it took has no share of what came in.
  const shareTotal = sumMoneyAmounts(rows.map(({ amountTotal }) => Math.max(amountTotal, 0)));
  // Formatted once, so the visible amount and the one in the button's spoken label cannot differ.
  const settled = formatMoneyAmount(settlementsCollectedTotal, locale);
  return (
    <Band
      title={t('mobileReports.methods.title')}
      note={<Money>{formatMoneyAmount(collectedTotal, locale)}</Money>}
    >
      <ul>
        {rows.map((row) => (
          <MethodRow key={row.method} row={row} shareTotal={shareTotal} />
        ))}
      </ul>
      <ButtonRow
        className="border-t border-line"
        aria-label={t('mobileReports.overview.openSettlementsAria', { amount: settled })}
        onClick={onOpenSettlements}
      >
        <span className="flex flex-wrap items-center justify-between gap-x-3">
          <span className="min-w-0 flex-[1_1_8rem]">{t('mobileReports.methods.settlementsRow')}</span>
          <Money tone="in" className="ml-auto">
            {settled}
          </Money>
        </span>
      </ButtonRow>
    </Band>
  );
}

/**
 * The divisor leaves negative methods out. With amounts of 300, 100 and -50 it is 400, not 350, so
 * the first bar gets a share of 0.75 and the second 0.25, and together they fill one whole. A
 * negative amount keeps its sign in the label and takes the tone of money going out. The method
 * key itself is passed on as the colour of the bar.
 */
function MethodRow({ row, shareTotal }: { row: CollectedByMethodRow; shareTotal: number }) {
  const { locale } = useLocale();
  const { method, methodLabel, amountTotal, amountLabel, paymentCount } = row;
  return (
    <li className="px-4 pb-2.5">
      <div className="flex flex-wrap items-baseline justify-between gap-x-3">
        <span>{methodLabel}</span>
        <Money tone={amountTotal < 0 ? 'out' : 'plain'} className="ml-auto">
          {amountLabel}
        </Money>
      </div>
      <RowLine
        quiet
        className="items-center!"
        end={`${formatPercentOf(amountTotal, shareTotal)} · ${formatCount(paymentCount, locale, paymentCountForms)}`}
      >
        <ShareBar parts={[{ color: method, share: amountTotal / shareTotal }]} />
      </RowLine>
    </li>
  );
}
