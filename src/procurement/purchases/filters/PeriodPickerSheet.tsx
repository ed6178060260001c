import { type FormEvent, useId, useState } from 'react';
import type { DayKey } from '../../../domain/format/days';
import { Alert } from '../../../ui/Alert';
import { BottomSheet } from '../../../ui/BottomSheet';
import { Columns } from '../../../ui/Columns';
import { DateInputField } from '../../../ui/DateInputField';
import { useText } from '../../../ui/use-text';
import { ProcurementSheetFooter } from '../../ui/ProcurementSheetFooter';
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
  const formId = useId();
  const [from, setFrom] = useState(period.type === 'custom' ? period.from : '');
  const [to, setTo] = useState(period.type === 'custom' ? period.to : today);
  const isComplete = from !== '' && to !== '';
  const isReversed = isComplete && from > to;

  function apply(event: FormEvent) {
    event.preventDefault();
    onApply({ type: 'custom', from, to });
    onClose();
  }

  return (
    <BottomSheet
      title={t('mobileProcurement.periodPicker.title')}
      description={t('mobileProcurement.periodPicker.description')}
      onClose={onClose}
      footer={
        <ProcurementSheetFooter
          form={formId}
          primaryLabel={t('mobileProcurement.periodPicker.apply')}
          isPending={false}
          isDisabled={!isComplete || isReversed}
          onCancel={onClose}
        />
      }
    >
      <form id={formId} onSubmit={apply} className="grid gap-3 pt-1">
        <Columns>
          <DateInputField label={t('mobileProcurement.periodPicker.from')} value={from} onChange={setFrom} />
          <DateInputField label={t('mobileProcurement.periodPicker.to')} value={to} onChange={setTo} />
        </Columns>
        {isReversed && <Alert>{t('mobileProcurement.periodPicker.invalid')}</Alert>}
      </form>
    </BottomSheet>
  );
}
