// What keeps a form from being sent stands under its field, in the language of the app: the browser would say it in its own.
import type { InvalidEvent, ReactNode } from 'react';
import type { UiLocale } from '../domain/text/translate';
import { useLocale } from './LocaleProvider';
import { useStateUntil } from './use-state-until';

type Problem = 'isMissing' | 'isAhead' | 'isWrong';
type FormField = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

const words: Record<UiLocale, Record<Problem, string>> = {
  ru: {
    isMissing: 'Заполните это поле.',
    isAhead: 'Будущие даты недоступны.',
    isWrong: 'Проверьте это поле.',
  },
  'uz-Latn': {
    isMissing: 'Bu maydonni toʻldiring.',
    isAhead: 'Kelgusi sanani tanlab boʻlmaydi.',
    isWrong: 'Bu maydonni tekshiring.',
  },
};

function problemOf({ type, validity }: FormField): Problem {
  if (validity.valueMissing) return 'isMissing';
  return type === 'date' && validity.rangeOverflow ? 'isAhead' : 'isWrong';
}

/** The error of the field's owner goes first; what was found on sending is gone with the next letter. */
export function useFieldProblem(value: unknown, ownError: ReactNode) {
  const { locale } = useLocale();
  const [problem, setProblem] = useStateUntil<Problem | null>(String(value), null);
  return {
    error: ownError || (problem && words[locale][problem]),
    onInvalid(event: InvalidEvent<FormField>) {
      event.preventDefault();
      const field = event.currentTarget;
      setProblem(problemOf(field));
      if (field === field.form?.querySelector(':is(input, textarea, select):invalid')) field.focus();
    },
  };
}
