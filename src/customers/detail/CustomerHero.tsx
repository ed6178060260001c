/*
 * Draws the head of the customer page: who he is, what he owes, and the buttons that start work on
 * his account. The buttons only report a sheet name through onOpen, and the parent decides what to
 * show. The balance comes from the model unless a recorded one is handed in; then that figure
 * takes its place, a spinner appears and the payment button is disabled. Rights decide which
 * actions are offered, and the payout slot holds either a button, the text of an obstacle or an
 * empty line while the check is running.
 */
import { Phone } from 'lucide-react';
import { payoutObstacleText } from '../../accounting/payments/payout-refusals';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { Button } from '../../ui/Button';
import { Columns } from '../../ui/Columns';
import { Hero, HeroFigure } from '../../ui/Hero';
import { CameraIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { BackRow } from '../../ui/PageHeader';
import { Spinner } from '../../ui/Spinner';
import { useText } from '../../ui/use-text';
import type { ClientCapability } from '../../update/use-client-capability';
import { customerBalanceLabel, moneyText } from '../balances/balance-labels';
import { phoneHref } from '../phone-href';
import { CustomerAvatar } from '../photos/CustomerAvatar';
import { translatePhotoText } from '../photos/photo-texts';
import { translateDetailText } from './detail-texts';
import type { CustomerDetailViewModel } from './model/customer-detail-model';

interface CustomerHeroProps {
  model: CustomerDetailViewModel;
  /** What a payment has just left, until it shows in the books. */
  recordedBalance: number | null;
  /** Null when there is nothing to pay out. */
  payout: ClientCapability | null;
  onBack: () => void;
  /**
   * These names are a subset of the sheets the screen knows, which is why it can pass its state
   * setter here directly. Deleting is missing because it is offered further down the page and not
   * in the hero.
   */
  onOpen: (sheet: 'photo' | 'edit' | 'payment' | 'payout' | 'debt') => void;
}

export function CustomerHero({ model, recordedBalance, payout, onBack, onOpen }: CustomerHeroProps) {
  const { locale } = useLocale();
  const t = useText(translateDetailText);
  const { canEditCustomers, canRecordPayments } = useCurrentCapabilities();
  const { customer, isHidden, outstandingBalance } = model;
  // Compared with null and not tested for truth: a payment that settles everything leaves 0, and
  // this must still count as a balance waiting for the books.
  const isUpdating = recordedBalance !== null;
  // The right of the user, the state of the customer and a quiet balance are all needed. While a
  // payment is on its way into the books the model still holds the old debt, so a second payment
  // would start from an outdated amount.
  const canPay = canRecordPayments && model.canRecordPayment && !isUpdating;
  return (
    <Hero>
      <BackRow
        label={t('customers.hero.back')}
        onBack={onBack}
        caption={t(isHidden ? 'customers.hero.hidden' : 'customers.hero.customer')}
        action={
          canEditCustomers &&
          !isHidden && (
            <Button look="text" aria-label={t('customers.hero.editAria')} onClick={() => onOpen('edit')}>
              {t('customers.hero.edit')}
            </Button>
          )
        }
      />
      <div className="mt-1 mb-3 flex flex-wrap items-center gap-x-4 gap-y-2">
        <HeroAvatar customer={customer} onOpen={() => onOpen('photo')} />
        <div className="min-w-0 flex-[1_1_9rem]">
          <h1 className="text-title wrap-anywhere">
            {customer.name}
            {customer.shopName && ' · '}
            <span className="inline-block">{customer.shopName}</span>
          </h1>
          {customer.phone && (
            <a
              href={phoneHref(customer.phone)}
              aria-label={t('customers.hero.call', { phone: customer.phone })}
              className="tap-44 inline-flex items-center gap-1.5 font-medium text-action-ink"
            >
              <Phone aria-hidden="true" className="size-4 shrink-0" />
              <span className="min-w-0 wrap-anywhere">{customer.phone}</span>
            </a>
          )}
        </div>
      </div>
      <div aria-busy={isUpdating || undefined}>
        <HeroFigure
          caption={
            <span className="flex flex-wrap items-center justify-between gap-x-3">
              {t('customers.hero.currentBalance')}
              {isUpdating && (
                <span className="inline-flex items-center gap-1.5">
                  <Spinner />
                  {t('customers.hero.updating')}
                </span>
              )}
            </span>
          }
          detail={model.finalizedSalesSummaryLabel}
        >
          <div role="status">
            <BalanceFigure
              balance={recordedBalance ?? outstandingBalance}
              label={isUpdating ? customerBalanceLabel(recordedBalance, locale) : model.outstandingLabel}
            />
          </div>
        </HeroFigure>
      </div>
      <Columns>
        <Button
          look={canPay && outstandingBalance > 0 ? 'primary' : 'secondary'}
          disabled={!canPay}
          onClick={() => onOpen('payment')}
        >
          {t('customers.hero.recordPayment')}
        </Button>
        {canRecordPayments && !isHidden && (
          <Button look="secondary" onClick={() => onOpen('debt')}>
            {t('customers.hero.addDebt')}
          </Button>
        )}
        {payout === 'ready' && (
          <Button look="secondary" className="col-span-full" onClick={() => onOpen('payout')}>
            {t('customers.hero.payoutCredit', {
              amount: moneyText(model.availableCreditBalance, locale),
            })}
          </Button>
        )}
        {payout && payout !== 'ready' && (
          // As high as the button that comes in its place.
          <p className="col-span-full min-h-12 content-center text-ink-muted text-small">
            {payout !== 'checking' && payoutObstacleText(payout, locale)}
          </p>
        )}
      </Columns>
    </Hero>
  );
}

/** «Долг 1 500 000 сум»: the word is small, the amount is what the screen is for. */
function BalanceFigure({ balance, label }: { balance: number; label: string }) {
  // Finds the amount inside the finished label and sets it large, with the remaining words small
  // beside it. This works only while the label was built with the same moneyText and the same
  // locale; otherwise the label is shown whole.
  const { locale } = useLocale();
  // The sign is dropped because the words of the label and the colour tell debt from credit. A
  // balance of -20 000 is therefore searched for as 20 000.
  const amount = moneyText(Math.abs(balance), locale);
  // With the label «Долг 1 500 000 сум» and the amount «1 500 000 сум» the parts are «Долг » and
  // an empty string; joined and trimmed they give the small word «Долг».
  const [before, after] = label.split(amount);
  // When the amount does not occur, split returns a single part and the second is undefined. An
  // empty second part is a regular match at the end of the label, so a plain truth test would
  // wrongly end up here.
  if (after === undefined) return <span className="text-title">{label}</span>;
  // Only a balance above zero is coloured as debt; zero and credit share the other tone.
  const tone = balance > 0 ? 'debt' : 'in';
  return (
    <span className="flex flex-wrap items-baseline gap-x-2">
      <span className={balance > 0 ? 'text-title text-warning' : 'text-title text-success'}>
        {`${before}${after}`.trim()}
      </span>
      <Money size="figure" tone={tone} className="mx-0! px-0!">
        {amount}
      </Money>
    </span>
  );
}

/** Photos lie on the server, so without one there is nothing to open. */
function HeroAvatar({
  customer,
  onOpen,
}: {
  customer: CustomerDetailViewModel['customer'];
  onOpen: () => void;
}) {
  const t = useText(translatePhotoText);
  // This is the same right the photo sheet asks for before a first photo can be picked, so the add
  // button does not lead to a sheet without a picker.
  const { canCreateCustomers } = useCurrentCapabilities();
  const { id, name, photoId } = customer;
  const avatar = <CustomerAvatar customerId={id} photoId={photoId} name={name} size="lg" />;
  // The plain avatar is returned when remote sync is off, or when there is no photo and the user
  // may not add one. An existing photo can be opened without that right, since looking at it
  // changes nothing.
  if (!isRemoteSyncEnabled() || (!photoId && !canCreateCustomers)) return avatar;
  return (
    <button
      type="button"
      aria-label={t(photoId ? 'customers.photo.open' : 'customers.photo.add', { name })}
      onClick={onOpen}
      className="relative rounded-full transition-[scale] active:scale-[0.97]"
    >
      {avatar}
      {!photoId && (
        <span className="absolute -right-1 -bottom-1 flex size-7 items-center justify-center rounded-full bg-action text-on-action">
          <CameraIcon className="size-4" />
        </span>
      )}
    </button>
  );
}
