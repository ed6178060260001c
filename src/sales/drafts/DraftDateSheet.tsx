// The day that the draft is booked on: today, a few days back, never ahead.
import { useCallback, useEffect, useId, useRef, useState } from 'react';
import { addDaysToDayKey, type DayKey } from '../../domain/format/days';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Choice } from '../../ui/Choice';
import { DateInputField } from '../../ui/DateInputField';
import { fieldLabelStyle } from '../../ui/styles';
import { useSalesText } from '../screen/use-sales-text';

export interface DraftDateSheetProps {
  dayKey: DayKey;
  /** Today. */
  maxDayKey: DayKey;
  onClose: () => void;
  /** Answers whether the day was saved. */
  onApply: (dayKey: DayKey) => Promise<boolean>;
}

const quickDays = [
  { key: 'today', daysBack: 0 },
  { key: 'yesterday', daysBack: 1 },
  { key: 'threeDaysAgo', daysBack: 3 },
] as const;

export function DraftDateSheet({ dayKey, maxDayKey, onClose, onApply }: DraftDateSheetProps) {
  const t = useSalesText();
  const [chosenDay, setChosenDay] = useState(dayKey);
  const [isApplying, setApplying] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  // The second of two quick taps comes before the next render.
  const isApplyingRef = useRef(false);
  const fieldId = useId();
  const errorId = useId();
  const describedBy = hasFailed ? errorId : undefined;

  const chooseDay = useCallback((day: DayKey) => {
    setChosenDay(day);
    setFailed(false);
  }, []);
  useEffect(() => chooseDay(dayKey), [dayKey, chooseDay]);

  async function apply() {
    if (isApplyingRef.current) return;
    isApplyingRef.current = true;
    setApplying(true);
    setFailed(false);
    const isSaved = await onApply(chosenDay).catch(() => false);
    isApplyingRef.current = false;
    setApplying(false);
    if (isSaved) onClose();
    else setFailed(true);
  }

  return (
    <BottomSheet
      compact
      title={t('sales.new.date.title')}
      description={t('sales.new.date.description')}
      descriptionMode="visible"
      closeDisabled={isApplying}
      onClose={onClose}
      footer={
        <>
          {hasFailed && (
            <Alert id={errorId} className="basis-full">
              {t('sales.new.date.error.saveFailed')}
            </Alert>
          )}
          <Button look="secondary" disabled={isApplying} onClick={onClose}>
            {t('sales.new.date.action.cancel')}
          </Button>
          <Button
            busy={isApplying}
            busyLabel={t('sales.new.date.action.applying')}
            aria-describedby={describedBy}
            onClick={apply}
          >
            {t('sales.new.date.action.apply')}
          </Button>
        </>
      }
    >
      <Choice
        label={t('sales.new.date.quickOptions')}
        options={quickDays.map(({ key, daysBack }) => ({
          value: addDaysToDayKey(maxDayKey, -daysBack),
          label: t(`sales.new.date.${key}`),
        }))}
        value={chosenDay}
        disabled={isApplying}
        onChange={chooseDay}
        className="mt-2"
      />
      <div className="mt-4">
        <label htmlFor={fieldId} className={`${fieldLabelStyle} mb-1`}>
          {t('sales.new.date.selected')}
        </label>
        <DateInputField
          id={fieldId}
          value={chosenDay}
          max={maxDayKey}
          disabled={isApplying}
          ariaDescribedBy={describedBy}
          onChange={(day) => day !== '' && chooseDay(day)}
        />
      </div>
    </BottomSheet>
  );
}
