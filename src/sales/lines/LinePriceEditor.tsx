// The price of one piece, moved by a thumb in steps or typed.

import { type FocusEvent, type ReactNode, useEffect, useId, useRef } from 'react';
import { addSafeIntegers } from '../../domain/format/integers';
import type { MoneyConfig } from '../../domain/format/money';
import { currencyLabelOf, formatMoneyAmount, parseMoneyInput } from '../../domain/format/money';
import { formatNumber } from '../../domain/format/numbers';
import { textLengthLimits } from '../../domain/records/limits';
import type { UiLocale } from '../../domain/text/translate';
import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { selectAll } from '../../ui/focus';
import { Money } from '../../ui/Money';
import { StepPill } from '../../ui/Stepper';
import { classNames, fieldInputStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';
import { type PriceEdit, type PriceEditRequest, usePriceEdit } from './use-price-edit';

export interface LinePriceEditorProps extends PriceEditRequest {
  /** Typed instead of stepped. */
  directInput: boolean;
  lineLabel: string;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
  /** Stands under the price. */
  children?: ReactNode;
}

export function LinePriceEditor(props: LinePriceEditorProps) {
  const { directInput, lineLabel } = props;
  const t = useText(translateSalesText);
  const edit = usePriceEdit(props);
  const errorRef = useRef<HTMLDivElement>(null);
  const lastControlRef = useRef<HTMLElement | null>(null);
  const { errorKind } = edit;

  useEffect(() => {
    if (errorKind === null) return;
    const frame = requestAnimationFrame(() => errorRef.current?.scrollIntoView({ block: 'center' }));
    return () => cancelAnimationFrame(frame);
  }, [errorKind]);

  const Control = directInput ? TypedPrice : SteppedPrice;
  return (
    <>
      <div
        onFocusCapture={(event: FocusEvent<HTMLElement>) => {
          lastControlRef.current = event.target;
        }}
      >
        <Control {...props} edit={edit} />
      </div>
      {errorKind !== null && (
        <Alert
          ref={errorRef}
          className="mt-2"
          action={
            <Button
              look="secondary"
              compact
              onClick={() => {
                edit.keepCurrent();
                requestAnimationFrame(() => lastControlRef.current?.focus());
              }}
            >
              {t('sales.new.line.price.action.keepCurrent')}
            </Button>
          }
        >
          {t(`sales.new.line.price.error.${errorKind}`, { item: lineLabel })}
        </Alert>
      )}
    </>
  );
}

interface PriceControlProps extends LinePriceEditorProps {
  edit: PriceEdit;
}

function SteppedPrice({ lineLabel, locale, moneyConfig, children, edit }: PriceControlProps) {
  const t = useText(translateSalesText);
  const { priceStep } = moneyConfig;
  const { shownPrice } = edit;
  const amount = formatMoneyAmount(shownPrice, locale, moneyConfig);
  const stepText = priceStepLabel(priceStep, locale);
  const stepWords = { amount: formatMoneyAmount(priceStep, locale, moneyConfig), item: lineLabel };
  return (
    <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-2">
      <div className="min-w-0">
        <div aria-hidden="true">
          <div className="text-micro text-ink-muted">{t('sales.new.line.price.inputLabel')}</div>
          <Money size="heading" className="font-medium!">
            {amount}
          </Money>
        </div>
        <span className="sr-only">{t('sales.new.line.price.label', { amount })}</span>
        {children}
      </div>
      <StepPill
        className="ml-auto"
        decrease={{
          text: `−${stepText}`,
          label: t('sales.new.line.price.action.decrease', stepWords),
          disabled: shownPrice <= 0,
          onClick: () => void edit.save((price) => Math.max(0, price - priceStep)),
        }}
        increase={{
          text: `+${stepText}`,
          label: t('sales.new.line.price.action.increase', stepWords),
          onClick: () => void edit.save((price) => addSafeIntegers(price, priceStep, 'Sale unit price')),
        }}
      />
    </div>
  );
}

function TypedPrice({ lineLabel, locale, moneyConfig, children, edit }: PriceControlProps) {
  const t = useText(translateSalesText);
  const fieldRef = useRef<HTMLInputElement>(null);
  const id = useId();

  function commit() {
    if (edit.isSaving) return;
    let price: number;
    try {
      price = parseMoneyInput(edit.text, locale);
    } catch {
      edit.showError('invalidInput');
      fieldRef.current?.focus();
      return;
    }
    if (price === edit.shownPrice) edit.keepCurrent();
    else void edit.save(() => price);
  }
  return (
    <div>
      <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
        <label htmlFor={id} className="text-small text-ink-muted">
          {t('sales.new.line.price.inputLabel')}
        </label>
        <span className="ml-auto flex items-center gap-2">
          <input
            ref={fieldRef}
            id={id}
            type="text"
            inputMode="numeric"
            autoComplete="off"
            enterKeyHint="done"
            maxLength={textLengthLimits.numeric}
            aria-label={t('sales.new.line.price.inputAria', { item: lineLabel })}
            aria-invalid={edit.errorKind !== null || undefined}
            aria-busy={edit.isSaving || undefined}
            disabled={edit.isSaving}
            value={edit.text}
            onFocus={(event) => selectAll(event.target)}
            onChange={(event) => edit.changeText(event.target.value)}
            onBlur={commit}
            onKeyDown={(event) => {
              if (event.key !== 'Enter') return;
              event.preventDefault();
              event.currentTarget.blur();
            }}
            className={classNames(fieldInputStyle, 'w-38! text-right text-heading')}
          />
          <span className="text-small text-ink-muted">
            {t('sales.new.line.price.currencyPerPiece', {
              currency: currencyLabelOf(moneyConfig, locale),
            })}
          </span>
        </span>
      </div>
      {children}
    </div>
  );
}

/** A step of 5000 reads 5К. */
function priceStepLabel(step: number, locale: UiLocale): string {
  if (step < 1000 || step % 1000 !== 0) return formatNumber(step, locale);
  return translateSalesText(locale, 'sales.new.line.price.stepThousands', {
    value: formatNumber(step / 1000, locale),
  });
}
