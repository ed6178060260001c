// What the last action led to. The next action starts with a clean screen.
import { useEffect, useMemo, useState } from 'react';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { isSameData } from '../../domain/while-same-rows';
import { useLocale } from '../../ui/LocaleProvider';
import type { FinalizeOutcome } from './finalize-outcome';

const outcomeLifetimeMs = 5_000;

interface MessageValues {
  /** In the words of what failed. */
  pageError: string | null;
  hasDraftRemovalFailed: boolean;
  hasLineRemovalFailed: boolean;
  customerFailure: 'create' | 'select' | 'remove' | null;
  /** The stored quantities could not be compared with those on screen. */
  hasVerificationFailed: boolean;
  hasSubmissionFailed: boolean;
  submissionRefusal: string | null;
  outcome: FinalizeOutcome | null;
}

const noMessages: MessageValues = {
  pageError: null,
  hasDraftRemovalFailed: false,
  hasLineRemovalFailed: false,
  customerFailure: null,
  hasVerificationFailed: false,
  hasSubmissionFailed: false,
  submissionRefusal: null,
  outcome: null,
};

export interface PageMessages extends MessageValues {
  show: (messages: Partial<MessageValues>) => void;
  /** Shows the words of the error, else the given ones. */
  showError: (error: unknown, fallbackText: string) => void;
  clearPageFeedback: () => void;
}

export function usePageMessages(): PageMessages {
  const { locale } = useLocale();
  const [messages, setMessages] = useState(noMessages);
  const operations = useMemo(() => {
    const show = (shown: Partial<MessageValues>) => setMessages((current) => ({ ...current, ...shown }));
    return {
      show,
      showError: (error: unknown, fallbackText: string) =>
        show({ pageError: localizedValidationMessage(error, locale, fallbackText) }),
      // Before every action: where nothing is said, the page need not be drawn for it.
      clearPageFeedback: () =>
        setMessages((current) => (isSameData(current, noMessages) ? current : noMessages)),
    };
  }, [locale]);

  const { outcome } = messages;
  useEffect(() => {
    // That no draft could be opened afterwards has to be read before anything else is done.
    if (outcome === null || outcome.draftRecoveryFailed) return;
    const timer = window.setTimeout(() => operations.show({ outcome: null }), outcomeLifetimeMs);
    return () => window.clearTimeout(timer);
  }, [outcome, operations]);

  return { ...messages, ...operations };
}
