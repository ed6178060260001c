// A form that rises over the screen: its fields, under them why it was refused, and the buttons that end it.
import { type KeyboardEvent, type ReactNode, useId } from 'react';
import { Alert } from './Alert';
import { BottomSheet, type BottomSheetProps } from './BottomSheet';
import { FormFooter, type FormFooterProps } from './FormFooter';
import type { SheetSubmit } from './use-sheet-submit';

export interface FormSheetProps
  extends Pick<
      BottomSheetProps,
      'title' | 'description' | 'descriptionMode' | 'fullScreen' | 'initialFocusRef' | 'onClose'
    >,
    Pick<FormFooterProps, 'cancelLabel' | 'submitLabel' | 'busyLabel' | 'isDisabled' | 'isDanger'> {
  submit: SheetSubmit;
  /** Where the button that backs out does more than close. */
  onCancel?: () => void;
  children: ReactNode;
}

export function FormSheet({
  submit,
  cancelLabel,
  submitLabel,
  busyLabel,
  isDisabled,
  isDanger,
  onClose,
  onCancel = onClose,
  children,
  ...sheet
}: FormSheetProps) {
  const formId = useId();
  return (
    <BottomSheet
      {...sheet}
      closeDisabled={submit.isPending}
      onClose={onClose}
      footer={
        <FormFooter
          form={formId}
          cancelLabel={cancelLabel}
          submitLabel={submitLabel}
          busyLabel={busyLabel}
          isBusy={submit.isPending}
          isDisabled={isDisabled}
          isDanger={isDanger}
          onCancel={onCancel}
        />
      }
    >
      <form
        id={formId}
        onSubmit={submit.submit}
        onKeyDown={sheet.fullScreen ? putKeyboardAway : undefined}
        className={sheet.fullScreen ? undefined : 'grid gap-3 pt-1'}
      >
        {children}
        {submit.errorText && <Alert className="mt-3 first:mt-0">{submit.errorText}</Alert>}
      </form>
    </BottomSheet>
  );
}

/** Its «done» key would send a long form, of which the keyboard still hides the rest. */
function putKeyboardAway(event: KeyboardEvent) {
  if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return;
  event.preventDefault();
  event.target.blur();
}
