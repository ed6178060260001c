/*
 * Shows the scope in use as a chip with its name and colour, and opens the sheet to change it. The
 * props go to the description and the sheet alike, so both start from the same scope. The chip's
 * label follows the applied scope and not what is being picked in the open sheet.
 */
import { useState } from 'react';
import { Chip } from '../../../ui/Choice';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { translateReportsText } from '../texts/reports-texts';
import { describeReportScope } from './describe-report-scope';
import { ReportStoreScopeSheet, type ReportStoreScopeSheetProps } from './ReportStoreScopeSheet';
import { StoreColorDot } from './StoreColorDot';

/** Whose report this is; a tap changes it. */
export function ReportScopeChip(props: Omit<ReportStoreScopeSheetProps, 'onClose'>) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  // Closing unmounts the sheet, so a selection that was not applied is gone at the next opening.
  const [isOpen, setOpen] = useState(false);
  const { label, color } = describeReportScope({ ...props, locale });
  return (
    <>
      <Chip
        menu
        className="max-w-full"
        aria-label={t('mobileReports.storeSheet.chipAria', { store: label })}
        onClick={() => setOpen(true)}
      >
        <StoreColorDot color={color} />
        <span className="truncate">{label}</span>
      </Chip>
      {isOpen && <ReportStoreScopeSheet {...props} onClose={() => setOpen(false)} />}
    </>
  );
}
