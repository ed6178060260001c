import { type ReactNode, useState } from 'react';
import { translateUiText } from '../domain/text/labels';
import { ConfirmSheet } from './ConfirmSheet';
import { useText } from './use-text';
import { isReturnedForm } from './use-unsaved-form';

/** What the server has refused stands in its form alone by now: a slip of the thumb must not take it away. */
export function useGiveUpQuestion(
  /** As for `useUnsavedForm`. */
  formName: string | undefined,
  giveUp: () => void,
): { onCancel: () => void; question: ReactNode } {
  const t = useText(translateUiText);
  const [isAsking, setAsking] = useState(false);
  return {
    onCancel: () => (formName !== undefined && isReturnedForm(formName) ? setAsking(true) : giveUp()),
    question: isAsking && (
      <ConfirmSheet
        title={t('uiText.giveUp.title')}
        description={t('uiText.giveUp.description')}
        cancelLabel={t('uiText.giveUp.keep')}
        confirmLabel={t('uiText.giveUp.confirm')}
        onCancel={() => setAsking(false)}
        onConfirm={giveUp}
      />
    ),
  };
}
