import { useEffect, useId, useRef, useState } from 'react';
import type { MoneyConfig } from '../../domain/format/money';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { NumberField } from '../../ui/NumberField';
import { lineCostIssueText } from '../view-model/labels';
import type { SaleViewLine } from '../view-model/view-model-types';
import { checkoutWords } from './finalize-sheet-words';

export type CostFixErrorKind = 'invalidInput' | 'saveFailed';

export interface CostFixSheetProps {
  line: SaleViewLine;
  costFixInput: string;
  errorKind: CostFixErrorKind | null;
  moneyConfig: MoneyConfig;
  isSaving: boolean;
  onCostFixInputChange: (text: string) => void;
  /** Answers whether closing may go on. */
  onBeforeClose: () => boolean;
  onClose: () => void;
  onSave: () => void;
}

export function CostFixSheet({
  line,
  costFixInput,
  errorKind,
  moneyConfig,
  isSaving,
  onCostFixInputChange,
  onBeforeClose,
  onClose,
  onSave,
}: CostFixSheetProps) {
  const { locale } = useLocale();
  const words = checkoutWords(locale, moneyConfig);
  const { t } = words;
  const fieldRef = useRef<HTMLInputElement>(null);
  const hintId = useId();
  const [attempts, setAttempts] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a second press on the same wrong text selects it again
  useEffect(() => {
    if (errorKind !== 'invalidInput') return;
    const frame = requestAnimationFrame(() => {
      fieldRef.current?.focus();
      fieldRef.current?.select();
    });
    return () => cancelAnimationFrame(frame);
  }, [errorKind, attempts]);

  return (
    <BottomSheet
      compact
      title={t('sales.costFix.title')}
      closeDisabled={isSaving}
      initialFocusRef={fieldRef}
      onBeforeClose={onBeforeClose}
      onClose={onClose}
      footer={
        <>
          <Button
            look="secondary"
            disabled={isSaving}
            onClick={() => {
              if (onBeforeClose()) onClose();
            }}
          >
            {t('sales.costFix.action.cancel')}
          </Button>
          <Button
            busy={isSaving}
            aria-disabled={isSaving || undefined}
            busyLabel={t('sales.costFix.action.saving')}
            onClick={() => {
              setAttempts((count) => count + 1);
              onSave();
            }}
          >
            {t('sales.costFix.action.save')}
          </Button>
        </>
      }
    >
      {/* In the body, where it scrolls: above it, the keyboard would leave no room for the field. */}
      <p className="text-small text-ink-muted">{t('sales.costFix.description', { item: line.itemLabel })}</p>
      <div className="py-4">
        <div className="text-micro text-ink-muted">{t('sales.costFix.itemLabel')}</div>
        <div className="text-heading">{line.productLabel}</div>
        {line.variantLabel && <div className="text-small text-ink-muted">{line.variantLabel}</div>}
        {line.costIssueReason && (
          <p className="mt-1 text-small text-warning">{lineCostIssueText(locale, line)}</p>
        )}
      </div>
      <NumberField
        ref={fieldRef}
        label={words.withCurrency('sales.costFix.fieldLabel')}
        unit={words.currency}
        placeholder="0"
        disabled={isSaving}
        aria-describedby={hintId}
        error={errorKind && t(`sales.costFix.error.${errorKind}`)}
        value={costFixInput}
        onText={onCostFixInputChange}
      />
      <p id={hintId} className="mt-1 text-small text-ink-muted">
        {t('sales.costFix.helper')}
      </p>
    </BottomSheet>
  );
}
