import { type FormEvent, useState } from 'react';
import type { DayKey } from '../../../domain/format/days';
import { Alert } from '../../../ui/Alert';
import { Columns } from '../../../ui/Columns';
import { DateInputField } from '../../../ui/DateInputField';
import { FormSheet } from '../../../ui/FormSheet';
import { useText } from '../../../ui/use-text';
import { translateFiltersText } from './filters-texts';
import type { PurchasePeriod } from './purchase-period';

interface PeriodPickerSheetProps {
  period: PurchasePeriod;
  today: DayKey;
  onApply: (period: PurchasePeriod) => void;
  onClose: () => void;
}

export function PeriodPickerSheet({ period, today, onApply, onClose }: PeriodPickerSheetProps) {
  const t = useText(translateFiltersText);
  const [from, setFrom] = useState(period.type === 'custom' ? period.from : '');
  const [to, setTo] = useState(period.type === 'custom' ? period.to : today);
  const isComplete = from !== '' && to !== '';
  const isReversed = isComplete && from > to;

  function apply(event?: FormEvent) {
    event?.preventDefault();
    onApply({ type: 'custom', from, to });
    onClose();
  }

  return (
    <FormSheet
      title={t('mobileProcurement.periodPicker.title')}
      description={t('mobileProcurement.periodPicker.description')}
      submit={{ isPending: false, errorText: null, submit: apply }}
      submitLabel={t('mobileProcurement.periodPicker.apply')}
      isDisabled={!isComplete || isReversed}
      onClose={onClose}
    >
      <Columns>
        <DateInputField
          labelAt="top"
          label={t('mobileProcurement.periodPicker.from')}
          value={from}
          onChange={setFrom}
        />
        <DateInputField
          labelAt="top"
          label={t('mobileProcurement.periodPicker.to')}
          value={to}
          onChange={setTo}
        />
      </Columns>
      {isReversed && <Alert>{t('mobileProcurement.periodPicker.invalid')}</Alert>}
    </FormSheet>
  );
}
