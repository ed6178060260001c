/*
 * Edits a period in a bottom sheet and hands it over only on confirmation. The form is filled once
 * from the range in use and the remembered days; changes stay inside the sheet, and closing it
 * otherwise discards them. The chosen mode decides which fields appear and which of them are
 * checked. Confirming turns the form into a request, passes it on and then closes the sheet.
 */
import { useState } from 'react';
import type { ReportRange } from '../../../accounting/report/report-periods';
import { formatDayKey } from '../../../domain/format/dates';
import { Alert } from '../../../ui/Alert';
import { BottomSheet } from '../../../ui/BottomSheet';
import { Button } from '../../../ui/Button';
import { Choice } from '../../../ui/Choice';
import { Columns } from '../../../ui/Columns';
import { DateInputField } from '../../../ui/DateInputField';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { translateReportsText } from '../texts/reports-texts';
import { MonthPicker } from './MonthPicker';
import {
  buildPeriodRequest,
  openPeriodForm,
  type PeriodForm,
  periodFormError,
  periodSheetModes,
  type RememberedDays,
} from './period-sheet-form';
import type { ReportPeriodRequest } from './quick-periods';

export interface ReportPeriodSheetProps {
  range: ReportRange;
  rememberedDays: RememberedDays;
  onApply: (request: ReportPeriodRequest) => void;
  onClose: () => void;
}

export function ReportPeriodSheet({ range, rememberedDays, onApply, onClose }: ReportPeriodSheetProps) {
  const t = useText(translateReportsText);
  // The initialiser runs once per mount, so a range that changes while the sheet is open does not
  // overwrite what the user has entered.
  const [form, setForm] = useState(() => openPeriodForm(range, rememberedDays));
  // Only the given fields are replaced. Those of the other modes survive, so switching from a
  // month to a day and back finds the month as it was left.
  const change = (changes: Partial<PeriodForm>) => setForm({ ...form, ...changes });
  // Worked out on every render from the form, so the message and the button can't disagree.
  const error = periodFormError(form);

  function apply() {
    // The button is disabled while there is an error, and the request is built without a check of
    // its own, so this order of things must be kept.
    onApply(buildPeriodRequest(form));
    onClose();
  }

  return (
    <BottomSheet
      compact
      title={t('mobileReports.rangeControls.kicker')}
      footer={
        <Button disabled={error !== null} onClick={apply}>
          {t('mobileReports.filterSheet.apply')}
        </Button>
      }
      onClose={onClose}
    >
      <Choice
        look="chips"
        label={t('mobileReports.filterSheet.period.legend')}
        options={periodSheetModes.map(({ value, label }) => ({ value, label: t(label) }))}
        value={form.mode}
        onChange={(mode) => change({ mode })}
      />
      <div className="mt-4 empty:hidden">
        <PeriodFields form={form} onChange={change} />
      </div>
      {error && <Alert className="mt-3">{t(error)}</Alert>}
    </BottomSheet>
  );
}

interface PeriodFieldsProps {
  form: PeriodForm;
  onChange: (changes: Partial<PeriodForm>) => void;
}

/**
 * Shows the inputs of the chosen mode and sends back just the fields that changed, which the sheet
 * merges into its form.
 */
function PeriodFields({ form, onChange }: PeriodFieldsProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  switch (form.mode) {
    case 'month':
      // The form carries a year and a month itself, so it serves as the picker's value, and the
      // picked month is a valid partial change.
      return <MonthPicker value={form} onChange={onChange} />;
    case 'day':
      return (
        <DateInputField
          label={t('mobileReports.rangeControls.field.date')}
          note={
            form.day === ''
              ? undefined
              : t('mobileReports.filterSheet.period.preview', { date: formatDayKey(form.day, locale) })
          }
          value={form.day}
          onChange={(day) => onChange({ day })}
        />
      );
    // Either end can be changed alone. Whether the two make a valid range is judged by the form's
    // check and not by the fields.
    case 'period':
      return (
        <Columns>
          <DateInputField
            label={t('mobileReports.rangeControls.field.start')}
            labelAt="top"
            value={form.start}
            onChange={(start) => onChange({ start })}
          />
          <DateInputField
            label={t('mobileReports.rangeControls.field.end')}
            labelAt="top"
            value={form.end}
            onChange={(end) => onChange({ end })}
          />
        </Columns>
      );
    // The presets need no further input. Null leaves the wrapper in the sheet empty, and its class
    // then hides it together with its margin.
    default:
      return null;
  }
}
