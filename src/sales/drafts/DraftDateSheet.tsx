// The day that the draft is booked on: today, a few days back, never ahead.

import { useCallback, useEffect, useId, useState } from 'react';
import { addDaysToDayKey, type DayKey } from '../../domain/format/days';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Choice } from '../../ui/Choice';
import { DateInputField } from '../../ui/DateInputField';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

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
  const t = useText(translateSalesText);
  const [chosenDay, setChosenDay] = useState(dayKey);
  const [hasFailed, setFailed] = useState(false);
  const { isRunning: isApplying, run } = useSingleRun();
  const errorId = useId();
  const describedBy = hasFailed ? errorId : undefined;

  const chooseDay = useCallback((day: DayKey) => {
    setChosenDay(day);
    setFailed(false);
  }, []);
  useEffect(() => chooseDay(dayKey), [dayKey, chooseDay]);

  async function apply() {
    setFailed(false);
    const isSaved = await onApply(chosenDay).catch(() => false);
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
            onClick={() => void run(apply)}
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
      <DateInputField
        className="mt-4"
        label={t('sales.new.date.selected')}
        value={chosenDay}
        max={maxDayKey}
        disabled={isApplying}
        ariaDescribedBy={describedBy}
        onChange={(day) => day !== '' && chooseDay(day)}
      />
    </BottomSheet>
  );
}
