// When a purchase is expected. The day belongs to all of its lines.
import { useState } from 'react';
import type { DayKey } from '../../domain/format/days';
import { Button } from '../../ui/Button';
import { DateInputField } from '../../ui/DateInputField';
import { FormSheet } from '../../ui/FormSheet';
import { classNames } from '../../ui/styles';
import { useSheetSubmit } from '../../ui/use-sheet-submit';
import type { SingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { setPurchaseEstimatedArrival } from '../commands/purchases';
import { translateArrivalText } from './arrival-texts';

interface EstimatedArrivalSheetProps {
  purchaseId: string;
  estimatedArrivalDayKey: DayKey | null;
  description?: string;
  /** Why the day can't be changed at the moment. */
  refusal?: string | null;
  guard?: SingleRun;
  onClose: () => void;
}

export function EstimatedArrivalSheet({
  purchaseId,
  estimatedArrivalDayKey,
  description,
  refusal,
  guard,
  onClose,
}: EstimatedArrivalSheetProps) {
  const t = useText(translateArrivalText);
  const [opened] = useState<DayKey | ''>(estimatedArrivalDayKey ?? '');
  const [dayKey, setDayKey] = useState(opened);
  const submit = useSheetSubmit({
    async save() {
      // A day that nobody touched may have been changed on another phone.
      if (dayKey === opened) return;
      await setPurchaseEstimatedArrival({ purchaseId, estimatedArrivalDayKey: dayKey || null });
    },
    failureText: t('mobilePurchaseDetail.error.saveArrival'),
    onSaved: onClose,
    refusal,
    guard,
  });
  return (
    <FormSheet
      title={t('mobilePurchaseDetail.arrival.title')}
      description={description ?? t('mobilePurchaseDetail.arrival.description')}
      submit={submit}
      onClose={onClose}
    >
      <DateInputField label={t('mobilePurchaseDetail.arrival.title')} value={dayKey} onChange={setDayKey} />
      {/* Keeps its place without a day, so that nothing moves under the finger. */}
      <Button
        look="text"
        onClick={() => setDayKey('')}
        className={classNames('-my-2 justify-self-start', dayKey === '' && 'invisible')}
      >
        {t('mobilePurchaseDetail.arrival.remove')}
      </Button>
    </FormSheet>
  );
}
