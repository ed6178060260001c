// Confirms the void of one sale, return or debt entry and shows beforehand what it will change.

import { type ReactNode, useId, useState } from 'react';
import { formatMoneyAmount } from '../../domain/format/money';
import { textLengthLimits } from '../../domain/records/limits';
import type { VoidReason } from '../../domain/records/sales';
import { Alert } from '../../ui/Alert';
import { AmountRow } from '../../ui/AmountRow';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Choice } from '../../ui/Choice';
import { TextAreaField } from '../../ui/Field';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { useLiveQuery } from '../../ui/use-live-query';
import { loadSaleVoidReview, type SaleVoidReview } from './void-inputs';
import {
  type VoidErrorText,
  type VoidRecordKind,
  type VoidSheetFailure,
  voidErrorText,
  voidMoneyEffects,
  voidPaidAmount,
  voidReasonOptions,
  voidRecordKind,
  voidWarnings,
} from './void-sheet-model';
import { translateVoidText, type VoidTextKey } from './void-texts';

export interface VoidConfirmation {
  saleId: string;
  reason: VoidReason;
  note: string | null;
}

export interface VoidSaleSheetProps {
  saleId: string;
  /** Taken from the record when left out. */
  isReturn?: boolean;
  isDebtEntry?: boolean;
  customerLabel: string;
  saleDateLabel: string;
  isSubmitting: boolean;
  errorMessage: string | null;
  onClose: () => void;
  /** Rejects when the void failed; the sheet then stays open with what was entered. */
  onConfirm: (confirmation: VoidConfirmation) => Promise<unknown>;
}

export function VoidSaleSheet({
  saleId,
  isReturn,
  isDebtEntry,
  customerLabel,
  saleDateLabel,
  isSubmitting,
  errorMessage,
  onClose,
  onConfirm,
}: VoidSaleSheetProps) {
  const { locale } = useLocale();
  const preview = useLiveQuery(async () => (saleId ? loadSaleVoidReview(saleId) : null), [saleId]) ?? null;
  const [reason, setReason] = useState<VoidReason | null>(null);
  const [note, setNote] = useState('');
  const [failure, setFailure] = useState<VoidSheetFailure | null>(null);

  const t = (key: VoidTextKey) => translateVoidText(locale, key);
  const kind = voidRecordKind(preview, { isReturn, isDebtEntry });
  const error = voidErrorText(errorMessage, failure, locale);

  async function confirm() {
    setFailure(null);
    if (reason === null) return setFailure({ kind: 'reason-missing' });
    try {
      await onConfirm({ saleId, reason, note: note.trim() || null });
    } catch (cause) {
      setFailure({ kind: 'confirm-failed', message: cause instanceof Error ? cause.message : null });
    }
  }

  return (
    <BottomSheet
      title={t(`sales.voidSheet.title.${kind}`)}
      description={t(`sales.voidSheet.description.${kind}`)}
      descriptionMode="visible"
      onClose={onClose}
      footer={
        <>
          {error && <VoidError error={error} detailsLabel={t('sales.voidSheet.error.details')} />}
          <Button look="secondary" onClick={onClose}>
            {t('sales.voidSheet.action.cancel')}
          </Button>
          <Button
            look="danger"
            disabled={!isSubmitting && (!preview?.eligibility.canVoid || reason === null)}
            aria-disabled={isSubmitting || undefined}
            busy={isSubmitting}
            busyLabel={t(`sales.voidSheet.action.submitting.${kind}`)}
            onClick={confirm}
          >
            {t(`sales.voidSheet.action.confirm.${kind}`)}
          </Button>
        </>
      }
    >
      {preview === null ? (
        <p className="py-2 text-ink-muted">{t('sales.voidSheet.loading')}</p>
      ) : (
        <>
          <VoidReview kind={kind} preview={preview} customerLabel={customerLabel} dateLabel={saleDateLabel} />
          <Band padded>
            <ReasonChoice kind={kind} value={reason} onChange={setReason} />
            <TextAreaField
              className="mt-4"
              rows={2}
              label={t('sales.voidSheet.note.label')}
              placeholder={t('sales.voidSheet.note.placeholder')}
              maxLength={textLengthLimits.text}
              value={note}
              onText={setNote}
            />
            {preview.eligibility.canVoid && <VoidEffects kind={kind} preview={preview} />}
          </Band>
        </>
      )}
    </BottomSheet>
  );
}

function VoidReview({
  kind,
  preview,
  customerLabel,
  dateLabel,
}: {
  kind: VoidRecordKind;
  preview: SaleVoidReview;
  customerLabel: string;
  dateLabel: string;
}) {
  const { locale } = useLocale();
  const row = (key: VoidTextKey, value: ReactNode) => (
    <AmountRow label={translateVoidText(locale, key)}>{value}</AmountRow>
  );
  const money = (amount: number, tone: 'plain' | 'debt' = 'plain') => (
    <Money tone={tone}>{formatMoneyAmount(amount, locale)}</Money>
  );
  return (
    <Band title={translateVoidText(locale, 'sales.voidSheet.review')} padded className="pt-2">
      {row(`sales.voidSheet.field.date.${kind}`, dateLabel)}
      {row('sales.voidSheet.field.customer', customerLabel)}
      {row(`sales.voidSheet.field.amount.${kind}`, money(preview.saleTotal))}
      {row(`sales.voidSheet.field.payment.${kind}`, money(voidPaidAmount(kind, preview)))}
      {row('sales.voidSheet.field.currentDebt', money(preview.currentOutstandingAmount, 'debt'))}
      {voidWarnings(preview, locale).map((warning) => (
        <Alert key={warning} tone="warning" className="mt-2">
          {warning}
        </Alert>
      ))}
    </Band>
  );
}

function ReasonChoice({
  kind,
  value,
  onChange,
}: {
  kind: VoidRecordKind;
  value: VoidReason | null;
  onChange: (reason: VoidReason) => void;
}) {
  const { locale } = useLocale();
  const legend = translateVoidText(locale, 'sales.voidSheet.reason.legend');
  const helpId = useId();
  return (
    <fieldset aria-describedby={helpId}>
      <legend className="text-heading">{legend}</legend>
      <p id={helpId} className="mb-3 text-small text-ink-muted">
        {translateVoidText(locale, 'sales.voidSheet.reason.help')}
      </p>
      <Choice
        look="chips"
        label={legend}
        value={value}
        onChange={onChange}
        options={voidReasonOptions(kind).map((option) => ({
          value: option.value,
          label: translateVoidText(locale, option.labelKey),
        }))}
      />
    </fieldset>
  );
}

function VoidEffects({ kind, preview }: { kind: VoidRecordKind; preview: SaleVoidReview }) {
  const { locale } = useLocale();
  return (
    <Alert tone="info" className="mt-3">
      <p>{translateVoidText(locale, `sales.voidSheet.effect.${kind}`)}</p>
      {voidMoneyEffects(kind, preview).map(({ key, amount }) => (
        <p key={key} className="mt-1 font-medium">
          {translateVoidText(locale, key, { amount: formatMoneyAmount(amount, locale) })}
        </p>
      ))}
    </Alert>
  );
}

function VoidError({ error, detailsLabel }: { error: VoidErrorText; detailsLabel: string }) {
  return (
    <Alert className="basis-full">
      {error.text}
      {error.details !== null && (
        <details className="mt-1">
          <summary className="flex min-h-11 items-center font-medium">{detailsLabel}</summary>
          <p>{error.details}</p>
        </details>
      )}
    </Alert>
  );
}
