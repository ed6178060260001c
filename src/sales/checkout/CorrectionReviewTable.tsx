import { loadSaleVoidReview } from '../../accounting/voids/void-inputs';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Money } from '../../ui/Money';
import { useLiveQuery } from '../../ui/use-live-query';
import type { CorrectionSummary } from '../view-model/view-model-types';
import { correctionRows } from './finalize-sheet-sections';
import type { SaleCheckout } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

/** The sale as it was beside the one that takes its place. */
export function CorrectionReviewTable({
  checkout,
  correction,
  sourceSaleId,
  words,
}: {
  checkout: SaleCheckout;
  correction: CorrectionSummary;
  sourceSaleId: string | null;
  words: CheckoutWords;
}) {
  const { t, money } = words;
  const isOtherCustomer = (checkout.draft.selectedCustomer?.id ?? null) !== correction.sourceCustomerId;
  return (
    <Band title={t('sales.finalize.correction.heading')} headingLevel={3} padded>
      <p className="mb-2 text-small text-ink-muted">{t('sales.finalize.correction.description')}</p>
      <table className="w-full">
        <thead className="text-small text-ink-muted">
          <tr>
            <th scope="col">
              <span className="sr-only">{t('sales.finalize.correction.metric')}</span>
            </th>
            <th scope="col" className="text-right font-normal">
              {t('sales.finalize.correction.before')}
            </th>
            <th scope="col" className="text-right font-normal">
              {t('sales.finalize.correction.after')}
            </th>
          </tr>
        </thead>
        <tbody>
          {correctionRows(checkout, correction).map(({ row, before, after }) => (
            <tr key={row} className="border-t border-line align-baseline">
              <th scope="row" className="py-2 text-left font-normal">
                {t(`sales.finalize.correction.row.${row}`)}
              </th>
              <td className="py-2 pl-2 text-right">
                <Money size="small" className="font-normal! text-ink-muted">
                  {money(before)}
                </Money>
              </td>
              <td className="py-2 pl-2 text-right">
                <Money
                  size="small"
                  className={
                    after === before ? 'font-normal!' : '-mr-1.5 rounded-badge bg-sunken px-1.5 py-px'
                  }
                >
                  {money(after)}
                </Money>
              </td>
            </tr>
          ))}
        </tbody>
      </table>
      {isOtherCustomer && sourceSaleId && <DeliveryStays saleId={sourceSaleId} words={words} />}
    </Band>
  );
}

/** A debt of its own: it does not go over to the other customer with the sale. */
function DeliveryStays({ saleId, words }: { saleId: string; words: CheckoutWords }) {
  const charge = useLiveQuery(async () => (await loadSaleVoidReview(saleId))?.deliveryCharge, [saleId]) ?? 0;
  if (charge === 0) return null;
  return (
    <Alert tone="warning" className="mt-2">
      {words.withAmount('sales.finalize.correction.deliveryStays', charge)}
    </Alert>
  );
}
