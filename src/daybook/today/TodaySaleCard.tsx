// One sale of the day: who and how much at a glance, its goods and what can be done with it once it is open.
import { useId, useState } from 'react';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { supportedUiLocales, type UiLocale } from '../../domain/text/translate';
import { itemUnitForms } from '../../domain/text/unit-forms';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { ButtonRow, LinkRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { useText } from '../../ui/use-text';
import { CorrectionAuditPanel } from './CorrectionAuditPanel';
import { SaleReceiptLines } from './SaleReceiptLines';
import { translateTodayText } from './today-texts';
import type { TodaySaleRow } from './today-view-model-types';

/**
 * Both get the whole row, and the card calls them without waiting for a result: sheets, messages
 * and navigation are the page's business.
 */
export interface TodaySaleActions {
  onVoid: (sale: TodaySaleRow) => void;
  onCorrect: (sale: TodaySaleRow) => void;
}

/**
 * The closed card is one button holding the summary, and the details are mounted only while it is
 * open. Open state belongs to the card, so opening one doesn't close another. A sale without a
 * customer is headed by its goods, and its customerName moves into a badge on the second row.
 */
export function TodaySaleCard({ sale, ...actions }: { sale: TodaySaleRow } & TodaySaleActions) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  const [isOpen, setOpen] = useState(false);
  // Unique to each card, so that aria-controls points at the card's own details when several are
  // open.
  const detailsId = useId();
  // A voided sale shows no debt label at all. Otherwise an outstanding debt gets a coloured badge,
  // and any other debt label stands as plain text.
  const isVoided = sale.status === 'voided';
  // With a known finalizer the row reads "name · payment"; without one it shows the payment alone,
  // so no stray dot is left.
  const { finalizerLabel, initialPaymentLabel } = sale;
  return (
    <article>
      <ButtonRow
        chevron="down"
        aria-expanded={isOpen}
        aria-controls={detailsId}
        onClick={() => setOpen(!isOpen)}
      >
        <RowLine end={<Money>{sale.totalLabel}</Money>}>
          <span className="line-clamp-2">
            {sale.customerId ? sale.customerName : anonymousSaleHeadline(sale, locale)}
          </span>
        </RowLine>
        <RowLine quiet end={sale.timeLabel} className="my-0.5">
          <span className="flex flex-wrap items-center gap-x-2 gap-y-1">
            {!sale.customerId && <Badge>{sale.customerName}</Badge>}
            <Badges sale={sale} />
            {!isVoided &&
              (sale.hasOutstandingDebt ? <Badge tone="debt">{sale.debtLabel}</Badge> : sale.debtLabel)}
          </span>
        </RowLine>
        <RowLine quiet>
          {sale.hasKnownFinalizer ? `${finalizerLabel} · ${initialPaymentLabel}` : initialPaymentLabel}
        </RowLine>
        {sale.voidReasonLabel && (
          <RowLine quiet>{t('today.sale.voidReason', { reason: sale.voidReasonLabel })}</RowLine>
        )}
        <PaymentNote note={sale.paymentNoteLabel?.trim()} />
      </ButtonRow>
      {isOpen && (
        <div id={detailsId} className="animate-item-in pb-3">
          <Details sale={sale} {...actions} />
        </div>
      )}
    </article>
  );
}

/** Nobody is named: the goods tell the sales apart. */
export function anonymousSaleHeadline({ lines }: TodaySaleRow, locale: UiLocale): string {
  // Three lines, the first being 2 of "Tea", give "Tea ×2, " and then the text for 2 remaining
  // items. A single piece of "Tea" sold alone gives just "Tea".
  const [first, ...others] = lines;
  // A sale without lines still needs a headline, since the card's button takes its name from it.
  if (!first) return translateTodayText(locale, 'today.sale.fallback.sale');
  // A label of nothing but spaces counts as missing, or the headline could start with a bare "×2".
  const item = first.itemLabel.trim() || translateTodayText(locale, 'today.sale.fallback.item');
  const quantity = first.quantity > 1 ? ` ×${formatNumber(first.quantity, locale)}` : '';
  if (others.length === 0) return item + quantity;
  // Counts the other lines, not their pieces: further lines of 3 and 5 pieces make 2.
  const count = formatCount(others.length, locale, itemUnitForms);
  return `${item}${quantity}, ${translateTodayText(locale, 'today.sale.remainingItems', { count })}`;
}

/**
 * The badges don't exclude one another: a retail sale may also be waiting for sync and look like a
 * duplicate. Only a voided record shows its status, and a voided return has wording of its own.
 */
function Badges({ sale }: { sale: TodaySaleRow }) {
  const t = useText(translateTodayText);
  return (
    <>
      {sale.isPendingSync && <Badge tone="info">{t('today.sale.badge.pendingSync')}</Badge>}
      {sale.possibleAnonymousDuplicateCount > 0 && (
        <Badge tone="warning">{t('today.sale.badge.possibleDuplicate')}</Badge>
      )}
      {sale.correctionLabel && <Badge>{sale.correctionLabel}</Badge>}
      {sale.isRetail && <Badge>{t('today.sale.badge.retail')}</Badge>}
      {sale.status === 'voided' && (
        <Badge tone="danger">{sale.isReturn ? t('today.sale.status.voidedReturn') : sale.statusLabel}</Badge>
      )}
    </>
  );
}

/** Older builds wrote a note of their own, in whatever language they spoke. */
function PaymentNote({ note }: { note: string | undefined }) {
  const t = useText(translateTodayText);
  // The note is compared with the default in every supported locale, because the interface may be
  // in another language now than when it was written. The match is exact, so the caller has to
  // trim the note first.
  const isOwn = supportedUiLocales.some(
    (locale) => note === translateTodayText(locale, 'today.sale.legacyDefaultPaymentNote'),
  );
  // A missing note, or one that was only spaces, shows nothing. So does a typed note that happens
  // to equal a default one.
  return note && !isOwn ? <RowLine quiet>{t('today.sale.paymentNote', { note })}</RowLine> : null;
}

/**
 * Mounted only while the card is open. It spells out in sentences what the badges merely hint at,
 * such as the wait for the server or the number of look-alikes. The two permissions are
 * independent, and the button row is left out when neither holds, so that it leaves no gap. The
 * customer's id is encoded to remain a single path segment, and an anonymous sale has no link.
 */
function Details({ sale, onVoid, onCorrect }: { sale: TodaySaleRow } & TodaySaleActions) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  return (
    <>
      <div className="flex flex-col gap-3 px-4">
        {sale.correctionAudit && <CorrectionAuditPanel audit={sale.correctionAudit} />}
        <SaleReceiptLines {...sale} />
        {sale.isPendingSync && <p className="text-info text-small">{t('today.sale.pendingServer')}</p>}
        {sale.possibleAnonymousDuplicateCount > 0 && (
          <p className="text-small text-warning">
            {t('today.duplicate.detail', {
              count: formatNumber(sale.possibleAnonymousDuplicateCount, locale),
            })}
          </p>
        )}
        {(sale.canCorrect || sale.canVoid) && (
          <div className="flex flex-wrap gap-2">
            {sale.canCorrect && (
              <Button look="secondary" className="flex-1" onClick={() => onCorrect(sale)}>
                {t('today.sale.action.correct')}
              </Button>
            )}
            {sale.canVoid && (
              <Button look="secondary" isDanger className="flex-1" onClick={() => onVoid(sale)}>
                {t('today.sale.action.void')}
              </Button>
            )}
          </div>
        )}
      </div>
      {sale.customerId && (
        <LinkRow to={`/customers/${encodeURIComponent(sale.customerId)}`} className="mt-2 text-action-ink">
          {t('today.sale.action.openCustomer')}
        </LinkRow>
      )}
    </>
  );
}
