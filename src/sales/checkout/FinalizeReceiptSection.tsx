import { type ReactNode, useId } from 'react';
import { sumSafeIntegers } from '../../domain/format/integers';
import { keepDigitGroupsTogether } from '../../domain/format/money';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { itemUnitForms } from '../../domain/text/unit-forms';
import { Alert } from '../../ui/Alert';
import { AmountRow } from '../../ui/AmountRow';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Money } from '../../ui/Money';
import { NumberField } from '../../ui/NumberField';
import { Seam } from '../../ui/Seam';
import { classNames } from '../../ui/styles';
import type { CheckoutEntries } from '../drafts/draft-memory';
import type { SaleViewLine } from '../view-model/view-model-types';
import type { FieldError } from './finalize-sheet-blockers';
import type { Checkout, SaleCheckout } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

export function FinalizeReceiptSection({
  checkout,
  words,
  dayKeyLabel,
  onFixCost,
  children,
}: {
  checkout: Checkout;
  words: CheckoutWords;
  dayKeyLabel: string | null;
  onFixCost: (line: SaleViewLine) => void;
  children?: ReactNode;
}) {
  const { lines, selectedCustomer } = checkout.draft;
  const itemCount = sumSafeIntegers(
    lines.map(({ quantity }) => quantity),
    'Finalize sale item count',
  );
  return (
    <>
      {dayKeyLabel !== null && (
        <Alert tone="warning" className="mb-1">
          <div className="font-medium">
            {words.t('sales.finalize.receipt.operationDate', { date: dayKeyLabel })}
          </div>
          {words.t('sales.finalize.receipt.operationDateDetail')}
        </Alert>
      )}
      <Band
        headingLevel={3}
        title={
          <>
            {words.t('sales.finalize.receipt.title')}{' '}
            <span className="ml-1 text-small font-normal text-ink-muted">
              {formatCount(itemCount, words.locale, itemUnitForms)}
            </span>
          </>
        }
        note={selectedCustomer && <Badge className="wrap-anywhere">{selectedCustomer.name}</Badge>}
      >
        <ul
          className={classNames(
            'mb-2 overflow-y-auto px-4',
            // On a small phone too it leaves room for how it is paid.
            dayKeyLabel === null
              ? 'max-h-[clamp(8rem,100dvh-30rem,40dvh)]'
              : 'max-h-[clamp(4rem,100dvh-36rem,40dvh)]',
          )}
        >
          {lines.map((line) => (
            <ReceiptLine key={line.id} line={line} checkout={checkout} words={words} onFixCost={onFixCost} />
          ))}
        </ul>
        <div className="px-4 pb-2">{children}</div>
      </Band>
    </>
  );
}

function ReceiptLine({
  line,
  checkout,
  words,
  onFixCost,
}: {
  line: SaleViewLine;
  checkout: Checkout;
  words: CheckoutWords;
  onFixCost: (line: SaleViewLine) => void;
}) {
  const { canFixCost } = checkout.draft;
  const amountLabel = checkout.kind === 'return' ? words.money(-line.lineTotal) : line.lineTotalLabel;
  const facts = `${formatNumber(line.quantity, words.locale)} × ${keepDigitGroupsTogether(line.finalUnitPriceLabel)}`;
  return (
    <li className="not-last:pb-2">
      <div className="flex flex-wrap items-baseline justify-end gap-x-3">
        <span className="min-w-0 flex-[1_1_7rem] font-semibold">{line.productLabel}</span>
        <Money>{amountLabel}</Money>
      </div>
      <div className="text-small text-ink-muted">
        {line.variantLabel ? `${line.variantLabel} • ${facts}` : facts}
      </div>
      {line.costIssueLabel !== null && (
        <Alert
          tone="warning"
          className="mt-1"
          action={
            canFixCost &&
            line.isCostFixable && (
              <Button look="secondary" compact onClick={() => onFixCost(line)}>
                {words.t('sales.finalize.receipt.cost.action')}
              </Button>
            )
          }
        >
          {canFixCost ? line.costIssueLabel : words.t('sales.finalize.receipt.cost.ownerRequired')}
        </Alert>
      )}
    </li>
  );
}

export function FinalizeDiscountTotals({
  checkout,
  words,
  fieldError,
  onChange,
}: {
  checkout: SaleCheckout;
  words: CheckoutWords;
  fieldError: FieldError | null;
  onChange: (entries: Partial<CheckoutEntries>) => void;
}) {
  const descriptionId = useId();
  const hasDiscount = checkout.discount > 0;
  return (
    <div className="group">
      <NumberField
        labelAt="side"
        label={words.t('sales.finalize.discount.heading')}
        aria-label={words.withCurrency('sales.finalize.discount.amountAria')}
        unit={words.currency}
        placeholder="0"
        aria-describedby={descriptionId}
        error={fieldError?.field === 'purchase-discount' && fieldError.text}
        value={checkout.entries.discountText}
        onText={(discountText) => onChange({ discountText })}
      />
      {/* It folds away a moment after the focus left: the tap that took the focus must still meet its button. */}
      <p
        id={descriptionId}
        className={classNames(
          'overflow-hidden text-micro text-ink-muted transition-[max-height]',
          hasDiscount
            ? 'max-h-20'
            : 'max-h-0 delay-300 group-focus-within:max-h-20 group-focus-within:delay-0',
        )}
      >
        {words.t('sales.finalize.discount.description')}
      </p>
      <Seam />
      <AmountRow
        strong
        className="-my-1"
        label={words.t(
          hasDiscount ? 'sales.finalize.discount.afterDiscount' : 'sales.finalize.receipt.total',
        )}
      >
        <Money size="title">{words.money(checkout.discountedTotal)}</Money>
      </AmountRow>
    </div>
  );
}
