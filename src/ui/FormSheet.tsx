// A form that rises over the screen: its fields, and the buttons that end it. Why it was refused stands over these, where
// it is seen however long the form is.
import { type ReactNode, useId } from 'react';
import { Alert } from './Alert';
import { BottomSheet, type BottomSheetProps } from './BottomSheet';
import { FormFooter, type FormFooterProps } from './FormFooter';
import { useGiveUpQuestion } from './use-give-up-question';
import type { SheetSubmit } from './use-sheet-submit';

export interface FormSheetProps
  extends Pick<
      BottomSheetProps,
      'title' | 'description' | 'descriptionMode' | 'fullScreen' | 'compact' | 'initialFocusRef' | 'onClose'
    >,
    Pick<
      FormFooterProps,
      'cancelLabel' | 'submitLabel' | 'busyLabel' | 'isDisabled' | 'isDanger' | 'isQuiet'
    > {
  submit: SheetSubmit;
  /** Where the button that backs out does more than close. */
  onCancel?: () => void;
  /** Under which what was typed is kept: refused before, it is only given up after a question. */
  formName?: string;
  children: ReactNode;
}

export function FormSheet({
  submit,
  cancelLabel,
  submitLabel,
  busyLabel,
  isDisabled,
  isDanger,
  isQuiet,
  onClose,
  onCancel = onClose,
  formName,
  children,
  ...sheet
}: FormSheetProps) {
  const formId = useId();
  const givingUp = useGiveUpQuestion(formName, onCancel);
  return (
    <BottomSheet
      {...sheet}
      closeDisabled={submit.isPending}
      onClose={onClose}
      footer={
        <>
          {submit.errorText && <Alert className="basis-full">{submit.errorText}</Alert>}
          <FormFooter
            form={formId}
            cancelLabel={cancelLabel}
            submitLabel={submitLabel}
            busyLabel={busyLabel}
            isBusy={submit.isPending}
            isDisabled={isDisabled}
            isDanger={isDanger}
            isQuiet={isQuiet}
            onCancel={givingUp.onCancel}
          />
        </>
      }
    >
      {/* What is typed into it now would show, and not be saved. */}
      <form
        id={formId}
        inert={submit.isPending}
        onSubmit={submit.submit}
        data-long-form={sheet.fullScreen ? '' : undefined}
        className={sheet.fullScreen ? undefined : 'grid grid-cols-1 gap-3 pt-1'}
      >
        {children}
      </form>
      {givingUp.question}
    </BottomSheet>
  );
}
