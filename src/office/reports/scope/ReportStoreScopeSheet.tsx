/*
 * Lets the user choose which stores a report covers. The upper rows set the mode; where the mode
 * needs stores to be named, a second list appears below, with radio buttons for one store and
 * checkboxes for a comparison. Both lists change one local selection of mode and store ids, which
 * goes to the parent only when applied. Closing the sheet otherwise drops it.
 */
import { type ComponentProps, type ReactNode, useState } from 'react';
import { formatCount } from '../../../domain/format/numbers';
import { Band, BandHeading } from '../../../ui/Band';
import { BottomSheet } from '../../../ui/BottomSheet';
import { Button } from '../../../ui/Button';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { storePointUnitForms } from '../texts/count-forms';
import { type ReportsTextKey, translateReportsText } from '../texts/reports-texts';
import type { ReportScopeMode, ReportStoreOption, ReportStoreScope } from './report-scope';
import { StoreColorDot } from './StoreColorDot';
import { chooseScopeMode, initialScopeSelection, toggleComparedStore } from './scope-choice';

/**
 * The rows appear in this order. The details are text keys that are given the number of stores
 * when shown.
 */
const scopeModes: readonly { mode: ReportScopeMode; label: ReportsTextKey; detail: ReportsTextKey }[] = [
  {
    mode: 'current',
    label: 'mobileReports.storeScope.mode.current.label',
    detail: 'mobileReports.storeScope.mode.current.detail',
  },
  {
    mode: 'all',
    label: 'mobileReports.storeScope.mode.all.label',
    detail: 'mobileReports.storeSheet.allDetail',
  },
  {
    mode: 'store',
    label: 'mobileReports.storeScope.mode.store.label',
    detail: 'mobileReports.storeScope.mode.store.detail',
  },
  {
    mode: 'compare',
    label: 'mobileReports.storeScope.mode.compare.label',
    detail: 'mobileReports.storeScope.mode.compare.detail',
  },
];

export interface ReportStoreScopeSheetProps {
  scope: ReportStoreScope;
  stores: readonly ReportStoreOption[];
  currentStoreId: string | null;
  onApply: (scope: ReportStoreScope) => void;
  onClose: () => void;
}

export function ReportStoreScopeSheet(props: ReportStoreScopeSheetProps) {
  const { stores, currentStoreId, onApply, onClose } = props;
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  // Set up once per mount from the scope in use, the stores and the current store. Later changes
  // of the props don't disturb a selection in progress.
  const [selection, setSelection] = useState(() => initialScopeSelection(props));
  // Undefined when there is no current store or it is not in the list; the row for the current
  // store then shows its general detail instead of a name.
  const storeAtWork = stores.find(({ id }) => id === currentStoreId);
  // Number and unit in one text, in the forms of the language.
  const count = formatCount(stores.length, locale, storePointUnitForms);

  // Hands over the selection even if nothing was changed, then closes.
  function apply() {
    onApply(selection);
    onClose();
  }

  return (
    <BottomSheet
      compact
      title={t('mobileReports.storeSheet.title')}
      footer={<Button onClick={apply}>{t('mobileReports.filterSheet.apply')}</Button>}
      onClose={onClose}
    >
      <Band role="radiogroup" aria-label={t('mobileReports.storeSheet.scopeAria')}>
        {scopeModes.map(({ mode, label, detail }) => (
          <OptionRow
            key={mode}
            type="radio"
            name="report-scope"
            checked={mode === selection.mode}
            onChange={() => setSelection(chooseScopeMode({ scope: selection, stores, currentStoreId }, mode))}
          >
            {t(label)}
            <span className="block text-small font-normal text-ink-muted">
              {mode === 'current' && storeAtWork ? storeAtWork.name : t(detail, { count })}
            </span>
          </OptionRow>
        ))}
      </Band>
      <StoreRows stores={stores} selection={selection} onChange={setSelection} />
    </BottomSheet>
  );
}

interface StoreRowsProps {
  stores: readonly ReportStoreOption[];
  selection: ReportStoreScope;
  /**
   * Receives the complete selection with its mode, not just the id that was tapped.
   */
  onChange: (selection: ReportStoreScope) => void;
}

/**
 * Picking a single store replaces the list of ids by that one, while a comparison adds or removes
 * an id through toggleComparedStore.
 */
function StoreRows({ stores, selection, onChange }: StoreRowsProps) {
  const t = useText(translateReportsText);
  const { mode, storeIds } = selection;
  // The other two modes name no stores, so there is nothing to pick.
  if (mode !== 'store' && mode !== 'compare') return null;
  const isComparing = mode === 'compare';
  const title = t(
    isComparing ? 'mobileReports.storeSheet.pickCompare' : 'mobileReports.storeSheet.pickStore',
  );
  // In a comparison the last ticked store has its box disabled, so a tap can't leave the
  // comparison empty. With two stores ticked both can be unticked; once one is left, it locks. The
  // rows share a radio name that differs from that of the modes, or choosing a store would clear
  // the chosen mode.
  return (
    <fieldset aria-label={title} className="-mx-4">
      <BandHeading level={3}>{title}</BandHeading>
      {stores.map(({ id, name, color }) => (
        <OptionRow
          key={id}
          type={isComparing ? 'checkbox' : 'radio'}
          name="report-store"
          checked={storeIds.includes(id)}
          disabled={isComparing && storeIds.length === 1 && storeIds[0] === id}
          onChange={() =>
            onChange(isComparing ? toggleComparedStore(selection, id) : { mode, storeIds: [id] })
          }
        >
          <StoreColorDot color={color} className="mr-2" />
          {name}
        </OptionRow>
      ))}
    </fieldset>
  );
}

/**
 * The label encloses the input, so a tap anywhere on the row operates it. The class name follows
 * the spread and therefore wins over one passed in by a caller.
 */
function OptionRow({ children, ...input }: ComponentProps<'input'> & { children: ReactNode }) {
  return (
    <label className="flex min-h-12 cursor-pointer items-center gap-3 border-t border-line px-4 py-2 transition-colors first:border-t-0 active:bg-sunken">
      <span className="min-w-0 flex-1 font-medium wrap-anywhere">{children}</span>
      <input {...input} className="size-5 shrink-0 accent-action" />
    </label>
  );
}
