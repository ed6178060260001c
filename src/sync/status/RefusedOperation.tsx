import { useState } from 'react';
import { keepDigitGroupsTogether } from '../../domain/format/money';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { showWhole } from '../../ui/show-whole';
import { classNames, warningBoxStyle } from '../../ui/styles';
import { isLaterEdit } from '../queue/situation';
import { translateAppShellText } from './app-shell-texts';
import { rejectionCauseText } from './failure-help';
import { describeMutationForDisplay, waitingOperationTexts } from './mutation-card';
import { OperationSummary } from './OperationSummary';
import {
  type ConfirmedRecoveryChoice,
  type RecoveryChoice,
  type RecoveryRights,
  recoveryGuide,
} from './recovery-choices';
import type { RecoveryHandlers } from './situation-help';
import type { UnresolvedMutationView } from './unresolved-mutations';

interface RefusedOperationProps {
  mutation: UnresolvedMutationView;
  rights: RecoveryRights;
  /** What helps here stands out: it is the one filled button of the sheet. */
  isLeading: boolean;
  recoveringMutationId: string | null;
  handlers: RecoveryHandlers;
  /** Its question («Отменить продажу») is open. */
  isAsking: boolean;
  onAsk: (isAsking: boolean) => void;
}

export function RefusedOperation({
  mutation,
  rights,
  isLeading,
  recoveringMutationId,
  handlers,
  isAsking,
  onAsk,
}: RefusedOperationProps) {
  const { locale } = useLocale();
  const [pressedHandler, setPressedHandler] = useState<keyof RecoveryHandlers | null>(null);
  const card = describeMutationForDisplay(mutation, locale);
  const { instructions, choice, cartChoice, confirmedChoice } = recoveryGuide(mutation, locale, rights);

  // Another edit of the same stands in the same form.
  const waiting = mutation.waiting.filter((later) => !isLaterEdit(later, mutation));
  const waitingTexts = waitingOperationTexts({ ...mutation, waiting }, locale);

  const isRunning = recoveringMutationId === mutation.id;
  const isLocked = recoveringMutationId !== null;
  // A panel that was opened anew no longer knows which button it was.
  const isConfirmedRunning = isRunning && isAsking && pressedHandler === confirmedChoice?.handler;
  const isReopening = isRunning && pressedHandler === cartChoice?.handler;
  const isChoiceRunning = isRunning && !isConfirmedRunning && !isReopening;
  const press = ({ handler }: RecoveryChoice) => {
    setPressedHandler(handler);
    handlers[handler](mutation.id);
  };

  return (
    <Band padded aria-label={card.heading}>
      <OperationSummary card={card} />
      <h4 className="mt-3 text-ink-muted text-small">
        {translateAppShellText(locale, 'appShell.sync.recovery.reason')}
      </h4>
      <p>{keepDigitGroupsTogether(rejectionCauseText(mutation, locale))}</p>
      <h4 className="mt-3 text-ink-muted text-small">
        {translateAppShellText(locale, 'appShell.sync.recovery.action')}
      </h4>
      <Instructions texts={instructions} />
      {waitingTexts.length > 0 && (
        <>
          <h4 className="mt-3 text-ink-muted text-small">
            {translateAppShellText(locale, 'appShell.sync.recovery.waiting')}
          </h4>
          {waitingTexts.map((text, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two sales may read the same
            <p key={index}>{keepDigitGroupsTogether(text)}</p>
          ))}
        </>
      )}
      <div className="mt-4 flex flex-col gap-2">
        {choice && (
          <Button
            look={isLeading ? 'primary' : 'secondary'}
            disabled={isLocked && !isChoiceRunning}
            busy={isChoiceRunning}
            busyLabel={choice.busyLabel}
            onClick={() => press(choice)}
          >
            {choice.label}
          </Button>
        )}
        {cartChoice && (
          <Button
            look="secondary"
            disabled={isLocked && !isReopening}
            busy={isReopening}
            busyLabel={cartChoice.busyLabel}
            onClick={() => press(cartChoice)}
          >
            {cartChoice.label}
          </Button>
        )}
        {confirmedChoice && !isAsking && (
          <Button
            look={choice && confirmedChoice.kind === 'cancel' ? 'text' : 'secondary'}
            disabled={isLocked}
            onClick={() => onAsk(true)}
          >
            {confirmedChoice.openLabel}
          </Button>
        )}
        {confirmedChoice && isAsking && (
          <Question
            choice={confirmedChoice}
            isLocked={isLocked}
            isRunning={isConfirmedRunning}
            onConfirm={() => press(confirmedChoice)}
            onDismiss={() => onAsk(false)}
          />
        )}
      </div>
    </Band>
  );
}

function Instructions({ texts }: { texts: readonly string[] }) {
  if (texts.length === 1) return <p>{texts[0]}</p>;
  return (
    <ol className="list-decimal space-y-2 pl-6 marker:font-semibold">
      {texts.map((text) => (
        <li key={text}>{text}</li>
      ))}
    </ol>
  );
}

interface QuestionProps {
  choice: ConfirmedRecoveryChoice;
  isLocked: boolean;
  isRunning: boolean;
  onConfirm: () => void;
  onDismiss: () => void;
}

function Question({ choice, isLocked, isRunning, onConfirm, onDismiss }: QuestionProps) {
  return (
    <div ref={showWhole} className={classNames(warningBoxStyle, 'scroll-mb-4')}>
      <p className="text-body">{choice.question}</p>
      <div className="mt-3 flex flex-wrap gap-2 *:grow">
        <Button look="secondary" compact disabled={isLocked} onClick={onDismiss}>
          {choice.dismissLabel}
        </Button>
        <Button
          look={choice.kind === 'cancel' ? 'danger' : 'secondary'}
          compact
          disabled={isLocked && !isRunning}
          busy={isRunning}
          busyLabel={choice.busyLabel}
          onClick={onConfirm}
        >
          {choice.label}
        </Button>
      </div>
    </div>
  );
}
