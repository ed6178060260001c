import { useState } from 'react';
import { Alert } from '../../ui/Alert';
import { useLocale } from '../../ui/LocaleProvider';
import { showWhole } from '../../ui/show-whole';
import { RefusedOperation } from './RefusedOperation';
import { mustBeReported, type RecoveryRights, recoveryHeadline } from './recovery-choices';
import type { RecoveryHandlers } from './situation-help';
import type { UnresolvedMutationView } from './unresolved-mutations';

interface SyncRecoveryPanelProps extends RecoveryRights, RecoveryHandlers {
  /** Those that need a decision, newest first. */
  mutations: readonly UnresolvedMutationView[];
  /** Whose action runs. Without a connection it may take minutes. */
  recoveringMutationId: string | null;
  error: string | null;
}

/** What happened to each of these commands, and the ways out of it. */
export function SyncRecoveryPanel({
  mutations,
  viewer,
  canAcknowledgeManualReconciliation,
  recoveringMutationId,
  error,
  ...handlers
}: SyncRecoveryPanelProps) {
  const { locale } = useLocale();
  const [askingId, setAskingId] = useState<string | null>(null);
  if (mutations.length === 0) return null;
  const headline = recoveryHeadline(mutations, locale, viewer);
  const isReportedFirst = mutations.some((mutation) => mustBeReported(mutation, viewer));
  return (
    <section aria-label={headline.title}>
      <Alert tone="warning" role="group" className="mb-1">
        <p className="font-medium">{headline.eyebrow}</p>
        <h3 className="text-heading">{headline.title}</h3>
        <p className="mt-1 text-body text-ink">{headline.description}</p>
      </Alert>
      {mutations.map((mutation, index) => (
        <RefusedOperation
          key={mutation.id}
          mutation={mutation}
          rights={{ viewer, canAcknowledgeManualReconciliation }}
          isLeading={index === 0 && !isReportedFirst}
          recoveringMutationId={recoveringMutationId}
          handlers={handlers}
          isAsking={askingId === mutation.id}
          onAsk={(isAsking) => setAskingId(isAsking ? mutation.id : null)}
        />
      ))}
      {error !== null && (
        <Alert ref={showWhole} className="mt-3 scroll-mb-4">
          {error}
        </Alert>
      )}
    </section>
  );
}
