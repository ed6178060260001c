/*
 * Lays out the customer page and holds the state of the sheets that open over it. The sections ask
 * for work through callbacks, which set a sheet name or the id of a sale or payment, and the
 * matching sheet is drawn from that state. A balance and a photo changed here stand in for the
 * model's values until the loaded data catches up. Voiding a sale goes through one hook, shared by
 * the open sales and the timeline.
 */
import { useState } from 'react';
import { useLocation } from 'react-router';
import type { SettlementResult } from '../../accounting/payments/settlements';
import { useCustomerCreditReturn } from '../../accounting/payments/use-customer-credit-return-ready';
import { VoidSaleSheet } from '../../accounting/voids/VoidSaleSheet';
import type { Customer } from '../../domain/records/customers';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { usePageScrollReturn } from '../../ui/use-scroll-return';
import { CustomerDeleteSection } from './CustomerDeleteSection';
import { CustomerHero } from './CustomerHero';
import { CustomerPhotoSheet } from './CustomerPhotoSheet';
import { CustomerRecommendationsSection } from './CustomerRecommendationsSection';
import { canTakeBack } from './customer-rights';
import { LinkedDraftsSection } from './LinkedDraftsSection';
import type { CustomerBooks } from './model/customer-books';
import { type CustomerDetailViewModel, findSaleRecord } from './model/customer-detail-model';
import { findPaymentRecord } from './model/payment-details';
import type { CustomerTimelineItem } from './model/timeline-item';
import { OpenSalesSection } from './OpenSalesSection';
import { AddDebtSheet, useDebtEntryFields } from './sheets/AddDebtSheet';
import { CorrectDebtSheet } from './sheets/CorrectDebtSheet';
import { CreditPayoutSheet } from './sheets/CreditPayoutSheet';
import { DeleteCustomerSheet } from './sheets/DeleteCustomerSheet';
import { EditCustomerSheet } from './sheets/EditCustomerSheet';
import { RecordPaymentSheet } from './sheets/RecordPaymentSheet';
import { VoidPaymentSheet } from './sheets/VoidPaymentSheet';
import { CustomerTimeline } from './timeline/CustomerTimeline';
import { useCustomerSaleVoid } from './use-customer-sale-void';
import { useReceiptSharing } from './use-receipt-sharing';

/**
 * Sheets that need nothing but the customer. One state value holds the name, so two of these
 * cannot be open together; sheets about a single sale or payment are opened by id instead.
 */
type CustomerSheet = 'photo' | 'edit' | 'payment' | 'payout' | 'debt' | 'delete';

interface CustomerScreenProps {
  model: CustomerDetailViewModel;
  books: CustomerBooks;
  onLeave: (options?: { replace: boolean }) => void;
}

export function CustomerScreen({ model, books, onLeave }: CustomerScreenProps) {
  const capabilities = useCurrentCapabilities();
  const today = useLiveTodayDayKey();
  const [sheet, setSheet] = useState<CustomerSheet | null>(null);
  // Only the id is kept, here and for the payment below. The record is looked up in the books on
  // each render, so the sheet works with the entry as the books now hold it and not with a copy
  // from the moment of the click.
  const [correctedSaleId, setCorrectedSaleId] = useState<string | null>(null);
  const [voidedPaymentId, setVoidedPaymentId] = useState<string | null>(null);
  // Held here and not in the debt sheet, because that sheet is unmounted on closing while this
  // screen stays.
  const debtEntry = useDebtEntryFields();
  const recordedBalance = useRecordedBalance(books);
  const saleVoid = useCustomerSaleVoid(books);
  // A receipt shared just after a payment carries the balance that the payment left, not the older
  // one in the model. The ?? lets a recorded 0 through, where || would fall back to the old debt.
  const shareReceipt = useReceiptSharing(model, recordedBalance.balance ?? model.outstandingBalance);
  const payoutCapability = useCustomerCreditReturn();
  usePageScrollReturn(useLocation().key);

  const { customer, showPhoto } = useNewestPhoto(model.customer);
  const { canRecordPayments, canEditCustomers, canVoidPayments } = capabilities;
  const mayTakeBack = (entry: Parameters<typeof canTakeBack>[0]) => canTakeBack(entry, capabilities, today);
  // Credit is offered for payout only when there is some and no payment is waiting for the books,
  // since the credit in the model may not include that payment yet. With a credit of 50 000 and a
  // recorded balance still set, the hero gets null and shows nothing in the payout slot.
  const hasPayout = canRecordPayments && model.availableCreditBalance > 0 && recordedBalance.balance === null;
  const correctedDebt = findSaleRecord(correctedSaleId, books);
  // The right is checked again at the sheet itself, so an id left in the state opens nothing once
  // the right is gone.
  const voidedPayment = canVoidPayments ? findPaymentRecord(voidedPaymentId, books) : null;
  const customerLabel = customer.shopName ?? customer.name;
  const closeSheet = () => setSheet(null);

  // A payment opens its own void sheet by id. Every other source type is passed on as a sale, so a
  // new kind of timeline item would need its own branch here.
  const voidItem = ({ sourceType, sourceId }: CustomerTimelineItem) =>
    sourceType === 'payment' ? setVoidedPaymentId(sourceId) : saleVoid.ask(sourceId);

  return (
    <>
      <CustomerHero
        model={{ ...model, customer }}
        recordedBalance={recordedBalance.balance}
        payout={hasPayout ? payoutCapability : null}
        onBack={() => onLeave()}
        onOpen={setSheet}
      />
      <div className="grid grid-cols-1 items-start gap-x-2 lg:grid-cols-[minmax(0,1.4fr)_minmax(320px,1fr)]">
        <div className="lg:order-2">
          <OpenSalesSection
            model={model}
            mayTakeBack={mayTakeBack}
            onVoid={saleVoid.ask}
            onCorrect={setCorrectedSaleId}
          />
          <LinkedDraftsSection model={model} />
        </div>
        <div className="lg:row-span-2">
          <CustomerTimeline
            model={model}
            books={books}
            today={today}
            actions={{
              mayTakeBack,
              onVoid: voidItem,
              // The timeline hands over the whole item, while the open sales pass a bare id; both
              // end up as the sale id in the same state.
              onCorrect: ({ sourceId }) => setCorrectedSaleId(sourceId),
              onShare: shareReceipt,
            }}
          />
        </div>
        <div className="lg:order-3">
          <CustomerRecommendationsSection customerId={customer.id} />
          {canEditCustomers && <CustomerDeleteSection model={model} onDelete={() => setSheet('delete')} />}
        </div>
      </div>

      {sheet === 'photo' && (
        <CustomerPhotoSheet customer={customer} onChanged={showPhoto} onClose={closeSheet} />
      )}
      {sheet === 'edit' && <EditCustomerSheet customer={customer} onClose={closeSheet} />}
      {sheet === 'payment' && (
        <RecordPaymentSheet model={model} onRecorded={recordedBalance.show} onClose={closeSheet} />
      )}
      {sheet === 'payout' && <CreditPayoutSheet model={model} onClose={closeSheet} />}
      {sheet === 'debt' && <AddDebtSheet customerId={customer.id} entry={debtEntry} onClose={closeSheet} />}
      {sheet === 'delete' && (
        <DeleteCustomerSheet
          model={model}
          onClose={closeSheet}
          onDeleted={() => onLeave({ replace: true })}
        />
      )}
      {correctedDebt && (
        <CorrectDebtSheet
          debt={correctedDebt}
          customerLabel={customerLabel}
          onClose={() => setCorrectedSaleId(null)}
        />
      )}
      {voidedPayment && <VoidPaymentSheet payment={voidedPayment} onClose={() => setVoidedPaymentId(null)} />}
      {saleVoid.sale && saleVoid.sheet && (
        <VoidSaleSheet
          {...saleVoid.sheet}
          customerLabel={customerLabel}
          saleDateLabel={saleVoid.sale.finalizedLabel}
        />
      )}
    </>
  );
}

/** The balance that a payment has left, until the payment itself has come into the books. */
function useRecordedBalance({ paymentsById }: CustomerBooks) {
  // If a debt of 500 000 is paid down by 200 000, balanceAfter gives 300 000 at once, although the
  // model still says 500 000. When the payment's id appears in paymentsById the state returns to
  // null and the model's figure applies again.
  const [recorded, setRecorded] = useState<SettlementResult | null>(null);
  // Set during rendering and not in an effect, so React renders again before anything of the
  // outdated state reaches the screen. The null check ends the loop, because the condition is
  // false on the next pass.
  if (recorded !== null && paymentsById.has(recorded.paymentId)) setRecorded(null);
  return { balance: recorded?.balanceAfter ?? null, show: setRecorded };
}

/** The photo that was changed here, until the customer's record has come back from the server with it. */
function useNewestPhoto(customer: Customer) {
  // A missing id and null are made the same, so a switch between the two does not count as a new
  // photo.
  const recordedId = customer.photoId ?? null;
  // Null as a whole means that nothing was changed here, while a null in "to" means that the photo
  // was removed. That is why the object is tested and not the id inside it.
  const [changed, setChanged] = useState<{ from: string | null; to: string | null } | null>(null);
  // Any move of the recorded id away from "from" ends the override, even to a third photo, so the
  // customer's record has the last word. After a change from a to b, b is shown while the record
  // says a, and the override goes once the record says b.
  if (changed !== null && changed.from !== recordedId) setChanged(null);
  return {
    customer: changed === null ? customer : { ...customer, photoId: changed.to },
    // A second change before the record has moved keeps the same "from" and replaces only "to", so
    // the latest photo is the one shown.
    showPhoto: (photoId: string | null) => setChanged({ from: recordedId, to: photoId }),
  };
}
