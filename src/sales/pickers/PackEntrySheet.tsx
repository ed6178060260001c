// Asked once for each variant: how many pieces come in its pack.
import { type FormEvent, useEffect, useId, useRef } from 'react';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { focusWithoutScroll } from '../../ui/focus';
import { useLocale } from '../../ui/LocaleProvider';
import { NumberField } from '../../ui/NumberField';
import type { LineAdding, PackEntry, PackEntryErrorKind } from '../lines/use-line-adding';
import { type SalesTextKey, translateSalesText } from '../texts/sales-texts';

/**
 * The Record type makes the compiler demand a text as soon as a new error kind is added.
 */
const errorTexts: Record<PackEntryErrorKind, SalesTextKey> = {
  'invalid-quantity': 'sales.variantPicker.packEntry.error.invalidQuantity',
  'pack-save-failed': 'sales.variantPicker.packEntry.error.packSaveFailed',
  'draft-add-failed': 'sales.variantPicker.packEntry.error.draftAddFailed',
};

export interface PackEntrySheetProps {
  adding: LineAdding;
  /**
   * The typed text, the last error and whether the pack is already stored. It belongs to the line
   * adding; the sheet just shows it and reports changes.
   */
  entry: PackEntry;
  /**
   * Chooses the wording of the description, and no longer matters once the pack is stored.
   */
  isReturn: boolean;
}

/**
 * The work has two stages: the pack size is stored, then the goods go into the draft. If the
 * second fails, the sheet stays usable with isPackPersisted set: the field is locked, the button
 * speaks of adding the product, and submitting again goes through the same submitPackEntry.
 */
export function PackEntrySheet({ adding, entry, isReturn }: PackEntrySheetProps) {
  const { isAddingVariant: isSaving, closePackEntry } = adding;
  const { errorKind, isPackPersisted } = entry;
  const { locale } = useLocale();
  const formId = useId();
  // The three places the focus can move to: the field to correct, the button to try again, and the
  // status line while saving.
  const fieldRef = useRef<HTMLInputElement>(null);
  const submitRef = useRef<HTMLButtonElement>(null);
  const savingRef = useRef<HTMLParagraphElement>(null);

  // The field is locked once the pack is stored, and a locked field can't hold the focus.
  useEffect(() => {
    // At first opening there is neither a save nor an error, and the sheet's initialFocusRef takes
    // care of the focus.
    if (!isSaving && errorKind === null) return;
    // While saving, field and buttons are out of use, so the focus waits on the status line. After
    // a failed add it goes to the submit button, since the field stays locked. A wrong number or a
    // pack that wasn't stored brings it back to the field.
    const target = isSaving ? savingRef : errorKind === 'draft-add-failed' ? submitRef : fieldRef;
    // The status line is mounted in the same render that sets isSaving, and effects run after
    // that, so its ref is already filled here.
    if (target.current) focusWithoutScroll(target.current);
  }, [isSaving, errorKind]);

  function submit(event: FormEvent) {
    // Keeps the browser from sending the form and reloading the page.
    event.preventDefault();
    void adding.submitPackEntry();
  }
  const errorText = errorKind && translateSalesText(locale, errorTexts[errorKind]);
  // A wrong number is reported at the field itself; the two failures of storing go into the
  // footer's alert. The same text is thus not shown twice.
  const isInvalid = errorKind === 'invalid-quantity';
  // The submit button sits in the footer, outside the form, and reaches it by formId. Closing and
  // cancelling are both blocked while saving. The status line can take the focus through tabIndex
  // -1 without becoming a stop for the Tab key.
  return (
    <BottomSheet
      compact
      title={translateSalesText(locale, 'sales.variantPicker.packEntry.title')}
      description={translateSalesText(
        locale,
        `sales.variantPicker.packEntry.description.${isPackPersisted ? 'persisted' : isReturn ? 'return' : 'sale'}`,
      )}
      descriptionMode="visible"
      closeDisabled={isSaving}
      initialFocusRef={fieldRef}
      onClose={closePackEntry}
      footer={
        <>
          {errorText && !isInvalid && <Alert className="basis-full">{errorText}</Alert>}
          <Button look="secondary" disabled={isSaving} onClick={closePackEntry}>
            {translateSalesText(locale, 'sales.variantPicker.packEntry.action.cancel')}
          </Button>
          <Button
            ref={submitRef}
            type="submit"
            form={formId}
            busy={isSaving}
            busyLabel={translateSalesText(locale, 'sales.variantPicker.packEntry.action.saving')}
          >
            {translateSalesText(
              locale,
              `sales.variantPicker.packEntry.action.${isPackPersisted ? 'addProduct' : 'add'}`,
            )}
          </Button>
        </>
      }
    >
      {/* The browser's own words about an empty field would hide ours. */}
      <form id={formId} noValidate onSubmit={submit} className="pt-1">
        <NumberField
          ref={fieldRef}
          kind="positiveWhole"
          required
          label={translateSalesText(locale, 'sales.variantPicker.packEntry.label')}
          placeholder={translateSalesText(locale, 'sales.variantPicker.packEntry.placeholder')}
          error={isInvalid && errorText}
          disabled={isSaving || isPackPersisted}
          value={entry.text}
          onText={adding.changePackText}
        />
      </form>
      {isSaving && (
        <p ref={savingRef} role="status" tabIndex={-1} className="sr-only">
          {translateSalesText(locale, 'sales.variantPicker.packEntry.action.saving')}
        </p>
      )}
    </BottomSheet>
  );
}
