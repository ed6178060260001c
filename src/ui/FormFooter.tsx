// Ends a form in a sheet: back out, or save. It stands outside the form and submits it by its id.
import { Button } from './Button';

export interface FormFooterProps {
  form: string;
  cancelLabel: string;
  submitLabel: string;
  /** What the button says while it saves. */
  busyLabel: string;
  isBusy: boolean;
  isDisabled?: boolean;
  /** For a form that takes something away. */
  isDanger?: boolean;
  /** While another button of the form comes first: only one is filled. */
  isQuiet?: boolean;
  onCancel: () => void;
}

export function FormFooter({
  form,
  cancelLabel,
  submitLabel,
  busyLabel,
  isBusy,
  isDisabled = false,
  isDanger = false,
  isQuiet = false,
  onCancel,
}: FormFooterProps) {
  return (
    <>
      <Button look="secondary" disabled={isBusy} onClick={onCancel} className="basis-0">
        {cancelLabel}
      </Button>
      <Button
        type="submit"
        form={form}
        look={isDanger ? 'danger' : isQuiet ? 'secondary' : 'primary'}
        disabled={isDisabled}
        busy={isBusy}
        busyLabel={busyLabel}
        className="basis-0"
      >
        {submitLabel}
      </Button>
    </>
  );
}
