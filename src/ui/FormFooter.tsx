// Ends a form in a sheet: back out, or save. It stands outside the form and submits it by its id.
import { translateUiText } from '../domain/text/labels';
import { Button } from './Button';
import { useText } from './use-text';

export interface FormFooterProps {
  form: string;
  /** Only where «Отмена» could be taken for the deed itself. */
  cancelLabel?: string | undefined;
  /** Where it does more than save. */
  submitLabel?: string | undefined;
  /** What the button says while it does. */
  busyLabel?: string | undefined;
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
  const t = useText(translateUiText);
  return (
    <>
      <Button look="secondary" disabled={isBusy} onClick={onCancel} className="grow-3! basis-0">
        {cancelLabel ?? t('uiText.common.cancel')}
      </Button>
      <Button
        type="submit"
        form={form}
        look={isDanger ? 'danger' : isQuiet ? 'secondary' : 'primary'}
        disabled={isDisabled}
        busy={isBusy}
        busyLabel={busyLabel ?? t('uiText.common.saving')}
        className="grow-4! basis-0"
      >
        {submitLabel ?? t('uiText.common.save')}
      </Button>
    </>
  );
}
