// What every form in a sheet does with its button: save once, close, or say why not and keep what was typed.
import { type FormEvent, useState } from 'react';
import { localizedValidationMessage } from '../domain/text/validation-texts';
import { useLocale } from './LocaleProvider';
import { type SingleRun, useSingleRun } from './use-single-run';

export interface SheetSubmit {
  isPending: boolean;
  errorText: string | null;
  /** For the form's `onSubmit`, or a button that needs no form. */
  submit: (event?: FormEvent) => void;
}

export interface SheetSubmitOptions {
  save: () => Promise<unknown>;
  /** Said in Uzbek, and when the failure has no words of its own. */
  failureText: string;
  onSaved: () => void;
  /** Why nothing can be saved at the moment; said in place of trying. */
  refusal?: string | null | undefined;
  /** Of a screen whose sheets save one at a time. */
  guard?: SingleRun | undefined;
}

export function useSheetSubmit({
  save,
  failureText,
  onSaved,
  refusal,
  guard,
}: SheetSubmitOptions): SheetSubmit {
  const { locale } = useLocale();
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  const ownGuard = useSingleRun();
  const { isRunning, run } = guard ?? ownGuard;

  async function saveAndClose() {
    setFailure(null);
    if (refusal) return setFailure({ error: null });
    try {
      await save();
      onSaved();
    } catch (error) {
      setFailure({ error });
    }
  }

  return {
    isPending: isRunning,
    errorText: failure && (refusal || localizedValidationMessage(failure.error, locale, failureText)),
    submit(event) {
      event?.preventDefault();
      void run(saveAndClose);
    },
  };
}
