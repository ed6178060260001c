// What every form of the purchases does with its button: save once, close, or say why not and keep what was typed.
import { type FormEvent, useState } from 'react';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { useLocale } from '../../ui/LocaleProvider';
import { useSingleRun } from '../../ui/use-single-run';

export interface SheetSubmit {
  isPending: boolean;
  errorText: string | null;
  /** For the form's `onSubmit`. */
  submit: (event: FormEvent) => void;
}

export interface SheetSubmitOptions {
  save: () => Promise<unknown>;
  /** Said in Uzbek, and when the failure has no words of its own. */
  failureText: string;
  onSaved: () => void;
}

export function useSheetSubmit({ save, failureText, onSaved }: SheetSubmitOptions): SheetSubmit {
  const { locale } = useLocale();
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  const { isRunning, run } = useSingleRun();

  async function saveAndClose() {
    setFailure(null);
    try {
      await save();
      onSaved();
    } catch (error) {
      setFailure({ error });
    }
  }

  return {
    isPending: isRunning,
    errorText: failure && localizedValidationMessage(failure.error, locale, failureText),
    submit(event) {
      event.preventDefault();
      void run(saveAndClose);
    },
  };
}
